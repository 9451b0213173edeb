#pragma once

#include <QString>

#include "tools/common/Numbers.h"

// Returns the value of a number such as "31", "0x1F" or "$1F", or nothing if the text is not a number.
std::optional<std::int32_t> ReadNumber(QStringView text);
// Like ReadNumber(), but writes the number to "value". If the text is not a number, returns false and leaves
// "value" unchanged.
bool ReadInto(int &value, QStringView text);

// These functions return true if the text is not empty and consists only of decimal, hexadecimal or
// binary digits.
bool IsDecimalString(QStringView text);
bool IsHexString(QStringView text);
bool IsBinaryString(QStringView text);

// Returns a hexadecimal number with at least this many digits: HexText(31, 4) returns "001F".
QString HexText(quint32 value, int digits);
