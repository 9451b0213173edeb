#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// Reads a number: an optional sign, then decimal digits, or hexadecimal digits after "$", "0x" or "x". Spaces
// before and after the number are ignored. Returns nothing if the text contains anything else, or if the
// number is too large. Decimal numbers must fit into a signed 32-bit value. Hexadecimal numbers may use all
// 32 bits, so "0xFFFFFFFF" is -1.
std::optional<std::int32_t> ReadNumber(std::string_view text);

// Reads a number that consists only of digits, in a base from 2 to 16. Returns nothing if the text contains
// anything else, or if the number does not fit into 32 bits.
std::optional<std::uint32_t> ReadDigits(std::string_view digits, int base);

// Returns the number at the beginning of a text, and ignores the text after it: 12 for " 12x". Use this for
// files of external programs. If the number does not fit into 32 bits, returns the nearest value that does.
// Returns 0 if there is no number.
std::int32_t ReadLeadingNumber(std::string_view text, int base = 10);
