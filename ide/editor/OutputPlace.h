#pragma once

#include <QString>

#include <optional>

struct TOutputPlace {
    QString File; // full path
    int Line;     // from 1; 0: none
    bool operator==(const TOutputPlace &) const = default;
};

// The place that a line of the build output leads to: "<path>(<line>): <message>", with other text before the
// path allowed, or a report's path at the end. Nothing for a name without its folder.
std::optional<TOutputPlace> PlaceOfOutputLine(const QString &line);
