#pragma once

#include <QString>

#include <vector>

// The lines that came and went while files were edited, so that a place noted earlier is found again.
class TMovedLines {
public:
    struct TChange {
        QString File;
        int First; // from 1
        int Count; // below 0: so many were deleted
        bool IsUndone = false;
    };

    void Add(const TChange &change) { m_Changes.push_back(change); }
    int Moment() const { return int(m_Changes.size()); }
    // Where the line is that stood there at that moment. In place of a deleted one the next, until undo
    // brings it back.
    int LineNow(const QString &file, int line, int moment) const;

private:
    std::vector<TChange> m_Changes;
};
