#pragma once

#include <QString>

// These functions remove blanks, tabs and control characters at both ends of a text, or only at its start.
QString Trimmed(const QString &text);
QString TrimmedLeft(const QString &text);

// Returns the text without line breaks and other control characters. Use this for texts that are written to
// the command file of a tool, because each line of such a file is a separate option.
QString WithoutControlCharacters(QString text);
