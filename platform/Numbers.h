#pragma once

#include <QString>

#include "tools/common/Numbers.h"

std::optional<std::int32_t> ReadNumber(QStringView text);
bool ReadInto(int &value, QStringView text); // false, and the value as it was, when the text is no number

// True when the text is not empty and holds nothing but digits of that kind.
bool IsDecimalString(QStringView text);
bool IsHexString(QStringView text);
bool IsBinaryString(QStringView text);

QString HexText(quint32 value, int digits); // upper case, with zeros in front
