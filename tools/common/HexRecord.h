#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// One line of an Intel HEX file.
struct THexRecord {
    int Address = 0; // counts bytes or 16-bit words, depending on the program that wrote the file
    int Type = 0;    // 0: data, 1: end of the file, 2 or 4: upper part of the following addresses
    std::vector<std::uint8_t> Data;
};

// The error in a line:
// - StartSymbol: there is no ":" at the beginning
// - Checksum: the checksum is wrong, or a character is not hexadecimal
// - Length: the number of characters is wrong
enum class THexError { None, StartSymbol, Checksum, Length };

// Reads a line, which must not include its line ending. Returns the first error in the line, or None. After
// an error, "record" contains as much as could be read.
THexError ReadHexRecord(std::string_view line, THexRecord &record);

// Returns whether the record moves the following records to addresses beyond the first 64K.
bool LeavesFirst64K(const THexRecord &record);

// Returns a data record with one 16-bit word, low byte first. The record does not include a line ending.
std::string HexWordRecord(std::uint16_t address, std::uint16_t word);

inline constexpr std::string_view HexEndRecord = ":00000001FF"; // the last record of a file
