#pragma once

#include <QString>

#include <array>
#include <optional>

using TFileVersion = std::array<int, 4>;

// Returns the version of a Windows program, or of the running program. Returns nothing for other files.
std::optional<TFileVersion> FileVersionOf(const QString &programPath);
// Returns a version as text, such as "1.2.3.4". "numbers" is how many of the four numbers it contains.
QString VersionText(const TFileVersion &version, int numbers = 4);
