#pragma once

#include "platform/FileLock.h"

#include <QMap>
#include <QString>

#include <functional>

// Files of an outside C compiler's installation that ours take the place of while it compiles, for one build
// at a time. What was there is first written down beside them, and comes back when the object goes. Whatever
// ended the program before that, the next build puts it back, and so does the next start.
class TTemporaryFileSwap {
public:
    explicit TTemporaryFileSwap(const QString &compiler); // its program
    ~TTemporaryFileSwap() { Restore(); }

    // False when another build still has the files at the end of the time.
    bool Reserve(int timeLimitMs, const std::function<void()> &whileWaiting = {});
    // By a file's path in the installation, the one that takes its place; a missing one takes none. False:
    // m_FailedFile names the file that could not be read or written.
    bool Replace(const QMap<QString, QString> &files);
    bool Restore(); // also what another program has left

    QString m_FailedFile;

private:
    const QString m_Folder; // of the installation; ends with "/"
    const QString m_Record;
    TFileLock m_Lock;
    bool m_IsReserved = false;
};

// At the program's start: what builds have left that were cut off.
void RestoreSwappedFiles(const QStringList &compilers);
