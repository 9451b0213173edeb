#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// The one reader for numbers in text: an optional sign, then decimal digits or, after "$", "0x" or "x",
// hexadecimal ones. Surrounding blanks are allowed, anything else left over is not. Decimal numbers fit in
// a signed 32-bit value; hexadecimal ones may use all 32 bits, so that "0xFFFFFFFF" is -1.
std::optional<std::int32_t> ReadNumber(std::string_view text);

// Digits alone, in base 2 to 16, of at most 32 bits: for columns that are known to hold such a number.
std::optional<std::uint32_t> ReadDigits(std::string_view digits, int base);
