#pragma once

#include <QDeadlineTimer>
#include <QString>

#include <array>

// Detects that a file may have changed, without reading it. Compares its inode number, size and times.
class TFileStamp {
public:
    // Returns true if the file may have changed since the last call. The first call always returns true. For
    // two seconds after a change, later calls may also return true although nothing has changed again.
    bool TakePossibleChange(const QString &path);

private:
    std::array<qint64, 6> m_Stamp{-1};
    QDeadlineTimer m_Step;  // expires when another change would certainly get a different time
    bool m_IsFinal = false; // true if every later change will be visible in the stamp
};
