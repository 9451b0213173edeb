#pragma once

#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"

#include <algorithm>
#include <cstdio>

// The text files that a build leaves for the debugger.

// With or without "0x"; 0 for anything but hexadecimal digits.
inline uint32_t ReadHex(QStringView digits) {
    if (digits.startsWith(u"0x", Qt::CaseInsensitive)) digits = digits.mid(2);
    return ReadDigits(std::string_view(digits.toLatin1()), 16).value_or(0);
}

constexpr uint32_t ProgramSpace = 0x10000; // no chip has more program words

// Damaged tables name addresses far beyond the program; they become its last one.
inline uint32_t ReadAddress(QStringView digits) { return std::min(ReadHex(digits), ProgramSpace - 1); }

// A table as it was read, for inspection; lies beside the file that it was read from. Losing it harms
// nothing.
class TTableCopy {
public:
    explicit TTableCopy(const char *titles) { AddRow("%s", titles); }

    template <class... Args> void AddRow(const char *format, const Args &...args) {
        char row[1024]; // longer ones are cut
        const int size = std::snprintf(row, sizeof row, format, args...);
        m_Text.append(row, std::clamp<int>(size, 0, sizeof row - 1)).append("\r\n");
    }
    void WriteBeside(const QString &readFrom, const char *name) const {
        static_cast<void>(WriteFile(JoinPath(FolderOf(readFrom), name), m_Text));
    }

private:
    QByteArray m_Text;
};
