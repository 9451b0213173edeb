#pragma once

#include <QString>

// A line of a source file.
struct TSourceLocation {
    QString File;
    int Line = 0; // from 1; 0: none
    bool operator==(const TSourceLocation &) const = default;
};
