#include "platform/FileStamp.h"

#include <QDateTime>
#include <QFileInfo>

// Some disks count whole seconds, memory sticks every other one: what is written right after a look bears the
// time that was seen. Until the next step has surely begun, such a file is looked at again. Ours is the clock
// that tells, for that of a server may be ahead or behind.
bool TFileStamp::MayHaveChanged(const QFileInfo &file) {
    constexpr int longestStep = 2000;
    const std::array<qint64, 3> stamp{
        file.size(), file.lastModified().toMSecsSinceEpoch(),
        file.metadataChangeTime().toMSecsSinceEpoch()}; // which no program can set back
    const bool isSame = stamp == m_Stamp;
    if (isSame && m_IsFinal) return false;
    if (!isSame) m_Step.setRemainingTime(longestStep);
    m_Stamp = stamp;
    m_IsFinal = stamp[1] % 1000 != 0 || m_Step.hasExpired();
    return true;
}
