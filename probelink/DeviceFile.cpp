#include "probelink/DeviceFile.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

// The device is opened for writing, because otherwise the system rejects vendor-specific SCSI commands.
TDeviceFile::TDeviceFile(const std::string &path)
    : m_Path(path), m_File(::open(path.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC)) {
    if (!IsOpen()) m_Error = errno;
}

TDeviceFile::~TDeviceFile() {
    if (IsOpen()) ::close(m_File);
}

bool TDeviceFile::Reserve() {
    if (::flock(m_File, LOCK_EX | LOCK_NB) == 0) return true;
    if (IsOpen()) m_Error = errno;
    return false;
}

std::string TDeviceFile::ConnectionError() const {
    if (m_Error == EWOULDBLOCK)
        return "Another program is using the emulator board. Please close that program and try again.";
    if (m_Error == EACCES || m_Error == EPERM)
        return "You need read and write access to the emulator board (" + m_Path + ").";
    return {};
}
