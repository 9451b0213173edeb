#include "platform/FileStamp.h"

#include <QFile>

#include <sys/stat.h>

// Some disks count whole seconds, memory sticks every other one: what is written right after a look bears the
// time that was seen. Until the next step has surely begun, such a file is looked at again. Ours is the clock
// that tells, for that of a server may be ahead or behind.
bool TFileStamp::TakePossibleChange(const QString &path) {
    constexpr int longestStep = 2000;
    struct stat file {}; // zeros when there is none
    ::stat(QFile::encodeName(path), &file);
    // A link may lead to another file now. The last time is one that no program can set back.
    const std::array<qint64, 6> stamp{qint64(file.st_ino),  file.st_size,        file.st_mtim.tv_sec,
                                      file.st_mtim.tv_nsec, file.st_ctim.tv_sec, file.st_ctim.tv_nsec};
    const bool isSame = stamp == m_Stamp;
    if (isSame && m_IsFinal) return false;
    if (!isSame) m_Step.setRemainingTime(longestStep);
    m_Stamp = stamp;
    m_IsFinal = file.st_mtim.tv_nsec != 0 || m_Step.hasExpired();
    return true;
}
