#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// One line of an Intel HEX file. What an address counts, bytes or words, is the reader's affair.
struct THexRecord {
    int Address = 0;
    int Type = 0; // 0 data, 1 end of file
    std::vector<std::uint8_t> Data;
};

enum class THexFault { None, StartSymbol, Checksum, Length };

// The record is filled as far as the line goes, also when it is faulty. No checksum is right over what is not
// hexadecimal. The line comes without its line end.
THexFault ReadHexRecord(std::string_view line, THexRecord &record);

// Whether the record moves those that follow it beyond the first 64K.
bool LeavesFirst64K(const THexRecord &record);

// The record of one 16-bit word, low byte first, without a line end.
std::string HexWordRecord(std::uint16_t address, std::uint16_t word);

inline constexpr std::string_view HexEndRecord = ":00000001FF";
