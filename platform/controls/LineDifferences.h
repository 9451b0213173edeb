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

// Lines that were inserted or deleted. Deleted lines: the old text has "Count" lines from line "First" on
// that are missing in the new text before line "NewFirst", and NewCount is 0. Inserted lines: the other way
// round, and Count is 0. Line numbers start at 0.
struct TLineDifference {
    int First, Count, NewFirst, NewCount;
};

// Returns the inserted and deleted lines from the top of the text to the bottom. All other lines are treated
// as the same lines, although the content of some may have changed. Differences between line ends are
// ignored. Lines that occur only once are matched first, which also works for long texts with many changes.
std::vector<TLineDifference> DifferencesOf(const TTextLines &lines, const TTextLines &newLines);

// Returns the line changes that turn "text" into "newText". They begin at the bottom, so that each one can be
// applied without moving the lines of the next ones.
TLineChanges ChangesBetween(const QByteArray &text, const QByteArray &newText);
