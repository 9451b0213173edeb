#pragma once

#include <QString>

// A lock on a file that only one program at a time can hold, even if the programs are run by different users.
// The lock is released when this object is destroyed, and when the program ends or crashes. The file itself
// is never deleted. (QLockFile is not suitable: after a crash, only the same user can remove its lock.)
class TFileLock {
public:
    TFileLock() = default;
    ~TFileLock();
    TFileLock(const TFileLock &) = delete;
    TFileLock &operator=(const TFileLock &) = delete;

    // Returns false if another program holds the lock. Returns true if this program has got the lock, or if
    // the file cannot be locked at all, for example because the folder is read-only.
    bool TryLock(const QString &path);

private:
    int m_File = -1;
};
