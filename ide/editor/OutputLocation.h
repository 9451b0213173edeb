#pragma once

#include "platform/SourceLocation.h"

#include <optional>

// The place that a line of the build output leads to: "<path>(<line>): <message>", with other text before the
// path allowed, or a report's path at the end. Nothing for a name without its folder.
std::optional<TSourceLocation> LocationOfOutputLine(const QString &line);
