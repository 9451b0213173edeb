#pragma once

#include "platform/Dialogs.h"

#include <QByteArray>
#include <QSize>

#include <optional>
#include <vector>

// A pattern: a picture of a segment that is stored in a pattern file. If a pattern could not be read, its
// size is 0 x 0, and the patterns after it keep their numbers.
struct TPattern {
    QSize Size{0, 0};
    QByteArray Cells; // one character for each pixel, row by row; '0' if the pixel is empty
};

struct TPatternFile {
    std::vector<TPattern> Patterns;
    std::optional<TMessageBox> Error; // a message for the user if there are no patterns
    bool HasHeader = false;           // false if the file is not a pattern file
};
TPatternFile ReadPatternFile(const QString &path);

// Returns the pattern as the content of a .bmp file, black on white. Unlike in a standard file, the first row
// is the top one, and the length of a row is a multiple of 2 bytes instead of 4.
QByteArray PatternBitmap(const TPattern &pattern);
constexpr int PatternBitmapHead = 62;                                       // bytes before the first row
constexpr int PatternBitmapRow(int width) { return (width + 15) / 16 * 2; } // bytes in a row
