#include "ide/editor/LineHistory.h"

int TLineHistory::LineNow(const QString &file, int line, int revision) const {
    struct TDeletion {
        int Number, Line;
    };
    // A deletion that removes the line is added to this list, together with the line number before the
    // deletion. From then on, "line" is the next remaining line. If undo reverses the deletion, "line" gets
    // its old number back. Undo always starts with the last deletion in the list.
    std::vector<TDeletion> deletions;
    for (std::size_t i = std::size_t(revision); i < m_Changes.size(); ++i) {
        const auto &[first, count, number] = m_Changes[i].Lines;
        if (line < first || m_Changes[i].File != file) continue;
        if (count < 0 && line < first - count) {
            deletions.push_back({number, line});
            line = first;
        } else if (!deletions.empty() && deletions.back().Number == number) {
            line = deletions.back().Line;
            deletions.pop_back();
        } else {
            line += count;
        }
    }
    return line;
}
