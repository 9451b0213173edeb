#pragma once

#include <QStringList>

#include <optional>

class QDateTime;
class TConfigObject;

// The comment at the top of a program's main source that tells with which tools and which configuration word
// it was built. Assembler and C both read it as one.
QStringList ConfigurationBlock(const TConfigObject &chip, int configValue, const QStringList &versions,
                               const QDateTime &now);

// How many lines an earlier block takes at the top of a source, 0 without one. Nothing when somebody has
// changed it, so that its end is not known.
std::optional<int> LengthOfConfigurationBlock(const QStringList &source);
