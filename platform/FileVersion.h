#pragma once

#include <QString>

#include <array>
#include <optional>

using TFileVersion = std::array<int, 4>;

// The four numbers of a program file's version, from its version resource. The running program has none and
// gives the version that it was built as.
std::optional<TFileVersion> FileVersionOf(const QString &programPath);
QString VersionText(const TFileVersion &version, int numbers = 4); // "1.2.3.4"
