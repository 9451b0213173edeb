#pragma once

#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"

#include <algorithm>
#include <cstdio>

// Functions for the text files that a build writes for the debugger.

// Reads a hexadecimal number with or without "0x". Returns 0 if the text contains anything else.
inline uint32_t ReadHex(QStringView digits) {
    if (digits.startsWith(u"0x", Qt::CaseInsensitive)) digits = digits.mid(2);
    return ReadDigits(std::string_view(digits.toLatin1()), 16).value_or(0);
}

constexpr uint32_t ProgramSpace = 0x10000; // the largest program memory of any chip, in words

// Reads a program address. If a damaged file contains an address that no chip has, returns the highest
// possible address instead.
inline uint32_t ReadAddress(QStringView digits) { return std::min(ReadHex(digits), ProgramSpace - 1); }

// A readable copy of a debug table, for troubleshooting. The IDE never reads it, so write errors are ignored.
class TTableCopy {
public:
    explicit TTableCopy(const char *titles) { AddRow("%s", titles); }

    template <class... Args> void AddRow(const char *format, const Args &...args) {
        char row[1024]; // longer rows are truncated
        const int size = std::snprintf(row, sizeof row, format, args...);
        m_Text.append(row, std::clamp<int>(size, 0, sizeof row - 1)).append("\r\n");
    }
    // Saves the copy as "name" in the folder of the file that the table was read from.
    void SaveNextTo(const QString &readFrom, const char *name) const {
        static_cast<void>(WriteFile(JoinPath(FolderOf(readFrom), name), m_Text));
    }

private:
    QByteArray m_Text;
};
