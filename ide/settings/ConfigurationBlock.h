#pragma once

#include <QStringList>

#include <optional>

class QDateTime;
class TConfigObject;

// Returns a comment for the top of a program's main source file. It lists the versions of the tools, and the
// options that the configuration word selects. It is a valid comment in assembler and in C.
QStringList ConfigurationBlock(const TConfigObject &chip, int configValue, const QStringList &versions,
                               const QDateTime &now);

// Returns how many lines the comment of ConfigurationBlock() has at the top of a source file, or 0 if there
// is no such comment. Returns nothing if its end cannot be found because it was edited.
std::optional<int> LengthOfConfigurationBlock(const QStringList &source);
