#pragma once

#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"

// The text files that a build leaves for the debugger.

// 0 for anything but hexadecimal digits.
inline uint32_t ReadHex(const QString &digits) { return ReadDigits(digits.toStdString(), 16).value_or(0); }

constexpr uint32_t ProgramSpace = 0x10000; // no chip has more program words

// Damaged tables name addresses far beyond the program; they become its last one.
inline uint32_t ReadAddress(const QString &digits) { return std::min(ReadHex(digits), ProgramSpace - 1); }

// A table as it was read, for inspection; lies beside the file that it was read from. Losing it harms
// nothing.
inline void WriteTableCopy(const QString &readFrom, const char *name, QString text) {
    static_cast<void>(WriteFile(JoinPath(FolderOf(readFrom), name), text.replace("\n", "\r\n").toUtf8()));
}
