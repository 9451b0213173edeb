#pragma once

#include <QString>

#include "tools/common/Numbers.h"

inline std::optional<std::int32_t> ReadNumber(QStringView text) {
    return ReadNumber(std::string_view(text.toUtf8()));
}

inline QString HexText(quint32 value, int digits) { // upper case, with zeros in front
    return QString("%1").arg(value, digits, 16, QChar('0')).toUpper();
}

// False, and the value as it was, when the text is no number.
inline bool ReadInto(int &value, QStringView text) {
    const auto number = ReadNumber(text);
    if (number) value = *number;
    return number.has_value();
}
