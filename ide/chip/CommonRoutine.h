#pragma once

#include <QStringView>

// True when the text is not empty and holds nothing but digits of that kind.
bool IsDecimalString(QStringView text);
bool IsHexString(QStringView text);
bool IsBinaryString(QStringView text);
