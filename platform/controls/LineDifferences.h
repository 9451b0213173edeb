#pragma once

#include <QByteArray>

#include <vector>

using TTextLines = std::vector<QByteArrayView>;

// Each with its line end; the last one has none, and may be empty.
TTextLines LinesOf(const QByteArray &text);

// Lines that differ, and those that stand there instead. All count from 0.
struct TLineDifference {
    int First, Count, NewFirst, NewCount;
};

// In the order of the text. Lines that stand only once lead the comparison, so that it also finds its way
// through long texts with many changes.
std::vector<TLineDifference> DifferencesOf(const TTextLines &lines, const TTextLines &newLines);
