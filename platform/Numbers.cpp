#include "platform/Numbers.h"

#include <algorithm>

std::optional<std::int32_t> ReadNumber(QStringView text) {
    return ReadNumber(std::string_view(text.toUtf8()));
}

bool ReadInto(int &value, QStringView text) {
    const auto number = ReadNumber(text);
    if (number) value = *number;
    return number.has_value();
}

static bool HoldsOnly(QStringView digits, QStringView text) {
    return !text.isEmpty() &&
           std::all_of(text.begin(), text.end(), [digits](QChar c) { return digits.contains(c); });
}

bool IsDecimalString(QStringView text) { return HoldsOnly(u"0123456789", text); }
bool IsHexString(QStringView text) { return HoldsOnly(u"0123456789ABCDEFabcdef", text); }
bool IsBinaryString(QStringView text) { return HoldsOnly(u"01", text); }

QString HexText(quint32 value, int digits) {
    return QString("%1").arg(value, digits, 16, QChar('0')).toUpper();
}
