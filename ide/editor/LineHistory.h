#pragma once

#include "platform/LineChange.h"

#include <QString>

// The lines that came and went while files were edited, so that a place noted earlier is found again.
class TLineHistory {
public:
    void Add(const QString &file, const TLineChange &change) { m_Changes.push_back({file, change}); }
    int Revision() const { return int(m_Changes.size()); }
    // Where the line is that stood there at that moment. In place of a deleted one the next, until it comes
    // back.
    int LineNow(const QString &file, int line, int revision) const;

private:
    struct TChange {
        QString File;
        TLineChange Lines;
    };
    std::vector<TChange> m_Changes;
};
