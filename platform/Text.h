#pragma once

#include <QString>

// Without blanks, tabs and control characters at both ends, or in front alone.
QString Trimmed(const QString &text);
QString TrimmedLeft(const QString &text);

// Without line breaks and other control characters. In a command file each line is an option.
QString OnOneLine(QString text);
