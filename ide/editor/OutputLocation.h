#pragma once

#include "platform/SourceLocation.h"

#include <optional>

// Returns the source location that a line of the build output contains: "/home/me/main.asm(25): error". There
// may be other text before the path. If the line refers to the report of the RAM usage, returns the path of
// the report and line 0. Returns nothing if there is no absolute path with a line number.
std::optional<TSourceLocation> LocationOfOutputLine(const QString &line);
