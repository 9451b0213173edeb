#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

// Which words of an image are in use: what the ".rom" listing shows and the ".mess" report sums up.
struct TRomUsage {
    std::vector<std::size_t> Listed;
    std::string Report;
};
TRomUsage FindRomUsage(std::span<const std::uint16_t> words, int deviceIdLength, int codeWords,
                       std::uint16_t blankWord);

std::string RomListing(std::span<const std::uint16_t> words, const std::vector<std::size_t> &listed);

// Intel HEX with one record for each word; the addresses count words.
std::string HexFile(std::span<const std::uint16_t> words);
