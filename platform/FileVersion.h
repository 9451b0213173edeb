#pragma once

#include <QString>

#include <array>
#include <optional>

// The four numbers of a program file's version, from its version resource. The running program has none and
// gives the version that it was built as.
std::optional<std::array<int, 4>> FileVersionOf(const QString &programPath);
