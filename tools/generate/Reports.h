#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

struct TRomUsage {
    std::vector<std::size_t> Listed; // the addresses of the words that the ".rom" listing shows
    std::string Report;              // the content of the ".mess" file: the address ranges that are in use
};
// Finds the words of an image that are in use, which means that they differ from blankWord. codeWords is the
// number of code words, which the report shows as the range of the ROM. The ".rom" listing depends on
// blankWord:
// - 0x3FFF: the words that are in use, and all words of the device ID
// - 0 or 0xFFFF: all words of the image
// - any other value: no words
TRomUsage FindRomUsage(std::span<const std::uint16_t> words, int deviceIdLength, int codeWords,
                       std::uint16_t blankWord);

// Returns the content of the ".rom" file: a line such as "@0012 0102" for each of the listed addresses.
std::string RomListing(std::span<const std::uint16_t> words, const std::vector<std::size_t> &listed);

// Returns an Intel HEX file with one record for each word. Its addresses count words, not bytes.
std::string HexFile(std::span<const std::uint16_t> words);
