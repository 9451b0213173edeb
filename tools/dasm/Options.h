#pragma once

#include <optional>
#include <span>
#include <string>

struct TDasmOptions {
    std::string SourcePath;
    std::string OutputPath;
    std::string ListingPath;    // "" for none
    int HeaderLength = 0;       // bytes in front of a binary image
    std::optional<int> RomSize; // words to decode; all when not given
    std::string Chip = "Corvo07";
    bool HasLabels = false;
    bool HasCNumbers = false; // "0x" instead of "$"
};

// What the collection file (-CO) says comes before the command line.
TDasmOptions ReadOptions(std::span<const std::string> arguments);
