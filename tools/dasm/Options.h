#pragma once

#include <optional>
#include <span>
#include <string>

struct TDasmOptions {
    std::string SourcePath;
    std::string OutputPath;
    std::string ListingPath;    // "": no listing
    int HeaderLength = 0;       // bytes before the first program word of a binary image
    std::optional<int> RomSize; // the number of words to disassemble; by default, all words
    std::string Chip = "Corvo07";
    bool HasLabels = false;   // writes jump targets as labels instead of numbers
    bool HasCNumbers = false; // writes "0x1A" instead of "$1A"
};

// Reads the options from the command line. The option "-CO" is followed by the path of a collection file,
// which is a text file with one further option on each line. If an option is given in both places, the
// collection file takes precedence.
TDasmOptions ReadOptions(std::span<const std::string> arguments);
