#include "platform/controls/LineDifferences.h"

#include <algorithm>
#include <ranges>
#include <string_view>
#include <unordered_map>

TTextLines LinesOf(const QByteArray &text) {
    TTextLines lines;
    const QByteArrayView view(text);
    qsizetype start = 0;
    for (qsizetype i = 0; i < view.size(); ++i) {
        if (view[i] != '\n' && view[i] != '\r') continue;
        const QByteArrayView end = view.sliced(i, view.sliced(i).startsWith("\r\n") ? 2 : 1);
        lines.push_back({view.sliced(start, i - start), end});
        start = i + end.size();
        i = start - 1;
    }
    lines.push_back({view.sliced(start), view.sliced(view.size())});
    return lines;
}

namespace {

struct TLinePair {
    int Line, NewLine;
};

class TComparison {
public:
    TComparison(const TTextLines &lines, const TTextLines &newLines) : m_Lines(lines), m_NewLines(newLines) {}
    void Compare(int first, int end, int newFirst, int newEnd);

    std::vector<TLineDifference> Differences;

private:
    std::vector<TLinePair> UniqueLines(int first, int end, int newFirst, int newEnd) const;

    const TTextLines &m_Lines, &m_NewLines;
};

// Returns the longest sequence of pairs whose lines have the same order in both texts.
std::vector<TLinePair> LongestSequence(const std::vector<TLinePair> &pairs) {
    // Both vectors contain indices of pairs. ends[n] is the last pair of a sequence of n + 1 pairs: of all
    // such sequences, the one that ends first in the new text. before[i] is the pair before pair i in its
    // sequence; -1: none.
    std::vector<int> ends, before(pairs.size(), -1);
    for (int i = 0; i < int(pairs.size()); ++i) {
        const auto end = std::lower_bound(ends.begin(), ends.end(), pairs[i].NewLine,
                                          [&](int pair, int line) { return pairs[pair].NewLine < line; });
        if (end != ends.begin()) before[i] = *std::prev(end);
        if (end == ends.end())
            ends.push_back(i);
        else
            *end = i;
    }
    std::vector<TLinePair> sequence;
    for (int i = ends.empty() ? -1 : ends.back(); i >= 0; i = before[i])
        sequence.push_back(pairs[i]);
    std::reverse(sequence.begin(), sequence.end());
    return sequence;
}

// Returns the pairs of equal lines that occur exactly once in the lines "first" to "end" - 1 of the old text,
// and exactly once in the lines "newFirst" to "newEnd" - 1 of the new text. Blank lines are ignored.
std::vector<TLinePair> TComparison::UniqueLines(int first, int end, int newFirst, int newEnd) const {
    constexpr int none = -1, several = -2;
    const auto note = [](int &occurrence, int line) { occurrence = occurrence == none ? line : several; };
    const auto textOf = [](const TTextLine &line) {
        return std::string_view(line.Text.data(), line.Text.size());
    };
    struct TOccurrence {
        int Line = none, NewLine = none;
    };
    std::unordered_map<std::string_view, TOccurrence> occurrences;
    for (int line = first; line < end; ++line)
        note(occurrences[textOf(m_Lines[line])].Line, line);
    for (int line = newFirst; line < newEnd; ++line)
        note(occurrences[textOf(m_NewLines[line])].NewLine, line);
    std::vector<TLinePair> pairs;
    for (int line = first; line < end; ++line)
        if (const TOccurrence &occurrence = occurrences[textOf(m_Lines[line])];
            occurrence.Line == line && occurrence.NewLine >= 0 && !m_Lines[line].Text.trimmed().isEmpty())
            pairs.push_back({line, occurrence.NewLine});
    return pairs;
}

// Compares the lines "first" to "end" - 1 of the old text with "newFirst" to "newEnd" - 1 of the new text,
// and adds the inserted and deleted lines to Differences.
void TComparison::Compare(int first, int end, int newFirst, int newEnd) {
    for (; first < end && newFirst < newEnd && m_Lines[first].Text == m_NewLines[newFirst].Text; ++first)
        ++newFirst;
    for (; first < end && newFirst < newEnd && m_Lines[end - 1].Text == m_NewLines[newEnd - 1].Text; --end)
        --newEnd;
    if (first == end && newFirst == newEnd) return;
    const std::vector<TLinePair> same = LongestSequence(UniqueLines(first, end, newFirst, newEnd));
    if (same.empty()) {
        // There are no unique lines to start from. As many lines as possible are treated as changed, and the
        // rest as inserted or deleted.
        const int changed = std::min(end - first, newEnd - newFirst);
        first += changed;
        newFirst += changed;
        if (first < end || newFirst < newEnd)
            Differences.push_back({first, end - first, newFirst, newEnd - newFirst});
        return;
    }
    for (const auto &[line, newLine] : same) {
        Compare(first, line, newFirst, newLine);
        first = line + 1;
        newFirst = newLine + 1;
    }
    Compare(first, end, newFirst, newEnd);
}

} // namespace

std::vector<TLineDifference> DifferencesOf(const TTextLines &lines, const TTextLines &newLines) {
    TComparison comparison(lines, newLines);
    comparison.Compare(0, int(lines.size()), 0, int(newLines.size()));
    return std::move(comparison.Differences);
}

TLineChanges ChangesBetween(const QByteArray &text, const QByteArray &newText) {
    TLineChanges changes;
    for (const auto &[first, count, newFirst, newCount] :
         DifferencesOf(LinesOf(text), LinesOf(newText)) | std::views::reverse)
        changes.push_back({first + 1, newCount - count});
    return changes;
}
