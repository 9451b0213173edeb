#include "tools/common/Numbers.h"

#include "tools/common/Text.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <string>

std::optional<std::uint32_t> ReadDigits(std::string_view digits, int base) {
    std::uint32_t value = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, base);
    if (error != std::errc() || end != digits.data() + digits.size()) return {};
    return value;
}

std::optional<std::int32_t> ReadNumber(std::string_view text) {
    text = Trimmed(text);
    bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);

    int base = 10;
    for (std::string_view prefix : {"$", "0x", "0X", "x", "X"})
        if (text.starts_with(prefix)) {
            text.remove_prefix(prefix.size());
            base = 16;
            break;
        }

    auto digits = ReadDigits(text, base);
    if (!digits) return {};
    if (base == 10 && *digits > 0x7FFFFFFFu + (negative ? 1u : 0u)) return {};
    return static_cast<std::int32_t>(negative ? 0u - *digits : *digits);
}

std::int32_t ReadLeadingNumber(std::string_view text, int base) {
    const long long value = std::strtoll(std::string(text).c_str(), nullptr, base);
    return static_cast<std::int32_t>(std::clamp<long long>(value, INT32_MIN, INT32_MAX));
}
