#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Formats a text like printf().
[[gnu::format(printf, 1, 2)]] std::string Format(const char *format, ...);

// Appends the last hexadecimal digits of a number. "digits" is at most 8. For files with many thousands of
// numbers, this is faster than Format(). Pass LowerHexDigits to write the digits in lower case.
void AppendHex(std::string &text, std::uint32_t value, int digits,
               const char *digitsInUse = "0123456789ABCDEF");
inline constexpr const char *LowerHexDigits = "0123456789abcdef";

// Returns the text without the spaces and control characters at both ends.
std::string_view Trimmed(std::string_view text);

inline bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// Removes the first word and the spaces before it from "text". Returns the word, or "" if there is none.
std::string_view TakeWord(std::string_view &text);

// Returns the text with the letters A to Z in lower case.
std::string Lowered(std::string_view text);

// Returns whether two texts are equal or differ only in the case of the letters A to Z. Use this to compare
// the names of chips, files and options.
bool SameText(std::string_view a, std::string_view b);
