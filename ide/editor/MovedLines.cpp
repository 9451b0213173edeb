#include "ide/editor/MovedLines.h"

int TMovedLines::LineNow(const QString &file, int line, int moment) const {
    struct TDeletion {
        int First, Count, Line;
    };
    std::vector<TDeletion>
        deletions; // that took the line with them; undo takes them back, the last one first
    for (std::size_t i = std::size_t(moment); i < m_Changes.size(); ++i) {
        const auto &[where, first, count, isUndone] = m_Changes[i];
        if (where != file || line < first) continue;
        if (count < 0 && line < first - count) {
            deletions.push_back({first, -count, line});
            line = first;
        } else if (isUndone && !deletions.empty() && deletions.back().First == first &&
                   deletions.back().Count == count) {
            line = deletions.back().Line;
            deletions.pop_back();
        } else {
            line += count;
        }
    }
    return line;
}
