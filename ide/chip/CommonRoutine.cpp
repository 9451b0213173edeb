#include "ide/chip/CommonRoutine.h"

#include <algorithm>

static bool HoldsOnly(QStringView digits, QStringView text) {
    return !text.isEmpty() &&
           std::all_of(text.begin(), text.end(), [digits](QChar c) { return digits.contains(c); });
}

bool IsDecimalString(QStringView text) { return HoldsOnly(u"0123456789", text); }
bool IsHexString(QStringView text) { return HoldsOnly(u"0123456789ABCDEFabcdef", text); }
bool IsBinaryString(QStringView text) { return HoldsOnly(u"01", text); }
