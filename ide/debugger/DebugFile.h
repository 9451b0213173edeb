#pragma once

#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"

#include <QStringList>

// The text files that a build leaves for the debugger.

inline std::optional<QStringList> ReadLines(const QString &path) {
    const auto content = ReadFile(path);
    if (!content) return {};
    QStringList lines = QString::fromUtf8(*content).remove('\r').split('\n');
    if (lines.last().isEmpty()) lines.removeLast();
    return lines;
}

// 0 for anything but hexadecimal digits.
inline uint32_t ReadHex(const QString &digits) { return ReadDigits(digits.toStdString(), 16).value_or(0); }

// A table as it was read, for inspection; lies beside the file that it was read from. Losing it harms
// nothing.
inline void WriteTableCopy(const QString &readFrom, const char *name, QString text) {
    static_cast<void>(WriteFile(JoinPath(FolderOf(readFrom), name), text.replace("\n", "\r\n").toUtf8()));
}
