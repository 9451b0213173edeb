#include "platform/FileLock.h"

#include <QFile>

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

TFileLock::~TFileLock() {
    if (m_File >= 0) ::close(m_File);
}

bool TFileLock::TryLock(const QString &path) {
    if (m_File < 0) {
        m_File = ::open(QFile::encodeName(path).constData(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0666);
        ::fchmod(m_File, 0666); // other users must be able to lock the file, too
    }
    return ::flock(m_File, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}
