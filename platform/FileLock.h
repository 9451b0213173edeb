#pragma once

#include <QString>

// Locks a file, so that only one program at a time can hold the lock, even if several users run it. The lock
// ends with this object, or when the program ends or crashes. The file itself is never deleted. (QLockFile is
// not suitable: if a program crashes, only the same user can remove its lock.)
class TFileLock {
public:
    TFileLock() = default;
    ~TFileLock();
    TFileLock(const TFileLock &) = delete;
    TFileLock &operator=(const TFileLock &) = delete;

    // Returns false if another program holds the lock. Also returns true if the file cannot be locked at all,
    // for example because the folder is read-only.
    bool TryLock(const QString &path);

private:
    int m_File = -1;
};
