#include "platform/FileStamp.h"

#include <QFile>

#include <sys/stat.h>

// Some disks store times in whole seconds, and USB sticks even in steps of two seconds. If a file is written
// again within the same step, its times do not change. For this reason, a file on such a disk is reported as
// possibly changed until two seconds have passed since its last visible change. The two seconds are measured
// with the clock of this machine, because the clock of a file server may be ahead or behind.
bool TFileStamp::TakePossibleChange(const QString &path) {
    constexpr int longestStep = 2000;
    struct stat file {}; // stays zero if the file does not exist
    ::stat(QFile::encodeName(path), &file);
    // The inode number changes if a link now leads to another file. st_ctim is compared as well, because
    // programs can set st_mtim back, but not st_ctim.
    const std::array<qint64, 6> stamp{qint64(file.st_ino),  file.st_size,        file.st_mtim.tv_sec,
                                      file.st_mtim.tv_nsec, file.st_ctim.tv_sec, file.st_ctim.tv_nsec};
    const bool isSame = stamp == m_Stamp;
    if (isSame && m_IsFinal) return false;
    if (!isSame) m_Step.setRemainingTime(longestStep);
    m_Stamp = stamp;
    m_IsFinal = file.st_mtim.tv_nsec != 0 || m_Step.hasExpired();
    return true;
}
