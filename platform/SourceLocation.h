#pragma once

#include <QString>

// A line of a source file.
struct TSourceLocation {
    QString File;
    int Line = 0; // line numbers start at 1; 0 if there is no location
    bool operator==(const TSourceLocation &) const = default;
};
