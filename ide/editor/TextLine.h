#pragma once

#include <QString>

#include <algorithm>

// Without the blanks, tabs and control characters in front.
inline QString TrimmedLeft(const QString &line) {
    auto first = std::find_if(line.begin(), line.end(), [](QChar c) { return c > ' '; });
    return line.mid(first - line.begin());
}
