#pragma once

#include <QDeadlineTimer>
#include <QString>

#include <array>

// The number, size and times of a file, by which one sees without reading it that somebody has written it.
class TFileStamp {
public:
    // Whether the file may hold something else than when this was asked last.
    bool TakePossibleChange(const QString &path);

private:
    std::array<qint64, 6> m_Stamp{-1};
    QDeadlineTimer m_Step; // of the disk's clock
    bool m_IsFinal = false;
};
