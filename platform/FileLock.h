#pragma once

#include <QString>

// Keeps others out, whoever their user is, until it goes or this program ends in whatever way. (A QLockFile
// that a program left behind can be removed by its own user alone.) The file stays.
class TFileLock {
public:
    TFileLock() = default;
    ~TFileLock();
    TFileLock(const TFileLock &) = delete;
    TFileLock &operator=(const TFileLock &) = delete;

    bool TryLock(const QString &path); // false while another has it; true also where no lock can be made

private:
    int m_File = -1;
};
