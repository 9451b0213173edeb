#pragma once

#include <QString>

#include <array>
#include <optional>

using TFileVersion = std::array<int, 4>;

// Returns the version of a Windows program, or this program's own version if "programPath" is the path of the
// running program. Returns nothing for all other files.
std::optional<TFileVersion> FileVersionOf(const QString &programPath);
// Returns the first numbers of a version as text, such as "1.2.3.4", or "1.2" if "numbers" is 2.
QString VersionText(const TFileVersion &version, int numbers = 4);
