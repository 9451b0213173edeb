#include "tools/common/Text.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

std::string Format(const char *format, ...) {
    va_list arguments, again;
    va_start(arguments, format);
    va_copy(again, arguments);
    char shortText[128];
    const auto size =
        static_cast<std::size_t>(std::vsnprintf(shortText, sizeof shortText, format, arguments));
    std::string text(shortText, std::min(size, sizeof shortText - 1));
    if (size >= sizeof shortText) {
        text.resize(size);
        std::vsnprintf(text.data(), size + 1, format, again);
    }
    va_end(again);
    va_end(arguments);
    return text;
}

void AppendHex(std::string &text, std::uint32_t value, int digits, const char *digitsInUse) {
    char shown[8];
    for (int i = digits; i > 0; value >>= 4)
        shown[--i] = digitsInUse[value & 15];
    text.append(shown, digits);
}

std::string_view Trimmed(std::string_view text) {
    auto blank = [](char c) { return static_cast<unsigned char>(c) <= ' '; };
    while (!text.empty() && blank(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && blank(text.back()))
        text.remove_suffix(1);
    return text;
}

std::string_view TakeWord(std::string_view &text) {
    constexpr std::string_view Blanks = " \t\r\n\v\f";
    text.remove_prefix(std::min(text.find_first_not_of(Blanks), text.size()));
    const std::string_view word = text.substr(0, text.find_first_of(Blanks));
    text.remove_prefix(word.size());
    return word;
}

std::string Lowered(std::string_view text) {
    std::string lower(text);
    for (char &c : lower)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + ('a' - 'A'));
    return lower;
}

bool SameText(std::string_view a, std::string_view b) { return Lowered(a) == Lowered(b); }
