#pragma once

#include "platform/LineChange.h"

#include <QByteArray>

// A line and its line end. Both point into the text that was passed to LinesOf().
struct TTextLine {
    QByteArrayView Text, End; // line ends are "\n", "\r\n" or "\r"
};
using TTextLines = std::vector<TTextLine>;

// Splits a text into lines. The last line has no line end, and is empty if the text ends with one.
TTextLines LinesOf(const QByteArray &text);

// Lines that were inserted or deleted. If they were deleted, First and Count describe these lines in the old
// text, and NewCount is 0. If they were inserted, NewFirst and NewCount describe them in the new text, and
// Count is 0. Line numbers start at 0.
struct TLineDifference {
    int First, Count, NewFirst, NewCount;
};

// Returns the inserted and deleted lines from the top of the text to the bottom. The remaining lines of both
// texts correspond to each other, although the content of some may have changed. Line ends are ignored. Lines
// that occur only once are matched first, which also works well for long texts with many changes.
std::vector<TLineDifference> DifferencesOf(const TTextLines &lines, const TTextLines &newLines);

// Returns the line changes that turn "text" into "newText". They begin at the bottom, so that each one can be
// applied without moving the lines of the next ones.
TLineChanges ChangesBetween(const QByteArray &text, const QByteArray &newText);
