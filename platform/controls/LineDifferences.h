#pragma once

#include "platform/LineChange.h"

#include <QByteArray>

// A line of a text, and its line ending. Both point into the text that was passed to LinesOf().
struct TTextLine {
    QByteArrayView Text, End; // End is "\n", "\r\n" or "\r", and empty for the last line
};
using TTextLines = std::vector<TTextLine>;

// Splits a text into lines. The last line has no line ending, and is empty if the text ends with a
// line break.
TTextLines LinesOf(const QByteArray &text);

// Lines that were deleted from the old text or inserted into the new one. First and Count describe the
// deleted lines, NewFirst and NewCount the inserted lines. One of the two counts is always 0. Line numbers
// start at 0.
struct TLineDifference {
    int First, Count, NewFirst, NewCount;
};

// Returns the inserted and deleted lines from the top of the text to the bottom. The remaining lines of both
// texts correspond to each other, although the content of some may have changed. Line endings are ignored.
// Lines that occur only once are matched first, which also works well for long texts with many changes.
std::vector<TLineDifference> DifferencesOf(const TTextLines &lines, const TTextLines &newLines);

// Returns the line changes that turn "text" into "newText". They are ordered from the bottom to the top, so
// that applying a change does not move the lines of the next one.
TLineChanges ChangesBetween(const QByteArray &text, const QByteArray &newText);
