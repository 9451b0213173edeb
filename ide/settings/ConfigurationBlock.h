#pragma once

#include <QStringList>

#include <optional>

class QDateTime;
class TConfigObject;

// Returns a comment for the top of a program's main source file. It lists the versions of the tools, and the
// options that the configuration word selects. It is a valid comment in assembler and in C.
QStringList ConfigurationBlock(const TConfigObject &chip, int configValue, const QStringList &versions,
                               const QDateTime &now);

// Returns the number of lines that such a comment has at the top of a source file, or 0 if there is none.
// Returns nothing if the comment was edited, so that its end cannot be found.
std::optional<int> LengthOfConfigurationBlock(const QStringList &source);
