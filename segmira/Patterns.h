#pragma once

#include "platform/Dialogs.h"

#include <QByteArray>
#include <QSize>

#include <optional>
#include <vector>

// A picture of a segment as the pattern editor draws it: a character for each dot, row by row, "0" where
// there is none. One that could not be read keeps its number in the file, and has no size.
struct TPattern {
    QSize Size{0, 0};
    QByteArray Cells;
};

struct TPatternFile {
    std::vector<TPattern> Patterns;
    std::optional<TMessageBox> Error; // why there are none
    bool HasHeader = false;           // it is a pattern file
};
TPatternFile ReadPatternFile(const QString &path);

// The pattern as the content of a bitmap file, whose dots are black on white. Other than in common ones its
// rows begin at the top and end on 16 bits.
QByteArray PatternBitmap(const TPattern &pattern);
constexpr int PatternBitmapHead = 62; // bytes before the first row
constexpr int PatternBitmapRow(int width) { return (width + 15) / 16 * 2; }
