#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// printf into a text.
[[gnu::format(printf, 1, 2)]] std::string Format(const char *format, ...);

// The low digits of a number, for files of many thousand numbers.
void AppendHex(std::string &text, std::uint32_t value, int digits,
               const char *digitsInUse = "0123456789ABCDEF");
inline constexpr const char *LowerHexDigits = "0123456789abcdef";

// Without blanks and control characters at both ends.
std::string_view Trimmed(std::string_view text);

inline bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// Takes the next word off the front.
std::string_view TakeWord(std::string_view &text);

std::string Lowered(std::string_view text);

// Letter case aside; names of chips, files and options are compared so.
bool SameText(std::string_view a, std::string_view b);
