#pragma once

#include "platform/LineChange.h"

#include <QString>

// Records which lines are inserted and deleted while files are being edited. With this history, a line number
// that was stored earlier, for example with a search result, can be converted into the current line number.
class TLineHistory {
public:
    void Add(const QString &file, const TLineChange &change) { m_Changes.push_back({file, change}); }
    // Returns how many changes have been recorded. Store this number together with a line number, and pass
    // both numbers to LineNow() later.
    int Revision() const { return int(m_Changes.size()); }
    // Returns the current number of the line that had the number "line" at the given revision. If that line
    // has been deleted, returns the number of the next line, until undo restores the deleted line.
    int LineNow(const QString &file, int line, int revision) const;

private:
    struct TChange {
        QString File;
        TLineChange Lines;
    };
    std::vector<TChange> m_Changes;
};
