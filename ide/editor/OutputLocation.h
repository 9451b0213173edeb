#pragma once

#include "platform/SourceLocation.h"

#include <optional>

// Returns the source location in a line of the build output, such as "/home/me/main.asm(25): error". The line
// may contain other text before the path. If the line refers to the RAM usage report, returns the path of the
// report and line 0. Returns nothing if the line contains no absolute path with a line number.
std::optional<TSourceLocation> LocationOfOutputLine(const QString &line);
