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

// The number that a text begins with, for columns of outside programs' files: blanks and a sign may stand in
// front, what follows is passed over. 0 when there is none; numbers beyond 32 bits become the nearest.
std::int32_t ReadLeadingNumber(std::string_view text, int base = 10);
