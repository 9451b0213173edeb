#pragma once

#include <QStringList>

#include <optional>

class QDateTime;
class TConfigObject;

// Returns a comment for the top of a program's main source file. It lists the versions of the tools and the
// options that the configuration word selects. The comment is valid in both assembler and C.
QStringList ConfigurationBlock(const TConfigObject &chip, int configValue, const QStringList &versions,
                               const QDateTime &now);

// Returns how many lines at the top of a source file belong to the comment of ConfigurationBlock(), or 0 if
// there is no such comment. Returns nothing if the comment has been edited and its end cannot be found.
std::optional<int> LengthOfConfigurationBlock(const QStringList &source);
