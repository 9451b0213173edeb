#pragma once

#include <optional>
#include <span>
#include <string>

struct TDasmOptions {
    std::string SourcePath;
    std::string OutputPath;
    std::string ListingPath;    // "": no listing
    int HeaderLength = 0;       // bytes before the first program word of a binary image
    std::optional<int> RomSize; // the number of words to disassemble; all words if not given
    std::string Chip = "Corvo07";
    bool HasLabels = false;   // writes jump targets as labels instead of numbers
    bool HasCNumbers = false; // writes "0x1A" instead of "$1A"
};

// Reads the options from the command line and from the collection file, a text file with one option in each
// line, whose path follows "-CO". If both contain an option, the collection file takes precedence.
TDasmOptions ReadOptions(std::span<const std::string> arguments);
