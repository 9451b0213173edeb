#pragma once

#include "platform/LineChange.h"

#include <QByteArray>

struct TTextLine {
    QByteArrayView Text, End; // the last line has no end, and may be empty
};
using TTextLines = std::vector<TTextLine>;

TTextLines LinesOf(const QByteArray &text);

// Lines that came, or went: one of the counts is 0. All count from 0.
struct TLineDifference {
    int First, Count, NewFirst, NewCount;
};

// In the order of the text, whatever the line ends. The lines between are the same ones, though some may
// hold another text now. Lines that stand only once lead the comparison, so that it also finds its way
// through long texts with many changes.
std::vector<TLineDifference> DifferencesOf(const TTextLines &lines, const TTextLines &newLines);

// What makes the lines of one text those of the other.
TLineChanges ChangesBetween(const QByteArray &text, const QByteArray &newText);
