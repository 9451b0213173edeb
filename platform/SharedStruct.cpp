#include "platform/SharedStruct.h"

#include "platform/PrivateFolder.h"

#include <QFile>

#include <algorithm>
#include <cstring>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <unistd.h>

int TSharedStruct<_ShareData>::Create(const char *name) {
    Close();
    QString folder = PrivateFolder();
    if (folder.isEmpty()) return 0;
    QString path = folder + "memory-" + HashedFileName(name);
    m_File = ::open(QFile::encodeName(path).constData(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
    if (m_File < 0) return 0;

    // Every program that uses the block holds a shared lock. If this program gets an exclusive lock, it is
    // the first one, and has to clear the block.
    bool isFirst = ::flock(m_File, LOCK_EX | LOCK_NB) == 0;
    void *view = MAP_FAILED;
    // Reserves the disk space now. Otherwise, if the disk is full, the system would kill the program when it
    // writes to the block.
    if (::posix_fallocate(m_File, 0, sizeof(_ShareData)) == 0)
        view = ::mmap(nullptr, sizeof(_ShareData), PROT_READ | PROT_WRITE, MAP_SHARED, m_File, 0);
    if (view == MAP_FAILED) {
        Close();
        return 0;
    }
    m_View = static_cast<_ShareData *>(view);
    if (isFirst) std::memset(view, 0, sizeof(_ShareData));
    ::flock(m_File, LOCK_SH);
    return 1;
}

void TSharedStruct<_ShareData>::Close() {
    if (m_View) ::munmap(m_View, sizeof(_ShareData));
    if (m_File >= 0) ::close(m_File);
    m_View = nullptr;
    m_File = -1;
}

void TSharedStruct<_ShareData>::Write(const void *data, std::size_t size) {
    if (!m_View) return;
    size = std::min(size, sizeof m_View->Data);
    m_View->Length = static_cast<std::uint32_t>(size);
    std::memcpy(m_View->Data, data, size);
}

QByteArray TSharedStruct<_ShareData>::Read() const {
    if (!m_View) return {};
    return QByteArray(m_View->Data, std::min<std::size_t>(m_View->Length, sizeof m_View->Data));
}
