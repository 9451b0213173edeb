#pragma once

#include "platform/FileLock.h"

#include <QMap>
#include <QString>

#include <functional>

// Replaces files in the installation of the external C compiler while the compiler runs. Only one build can
// do this at a time. The original files are first saved in the installation folder, and are restored by the
// destructor. If the IDE crashes before that, the next build or the next start of the IDE restores them.
class TTemporaryFileSwap {
public:
    explicit TTemporaryFileSwap(const QString &compiler); // the path of the compiler program
    ~TTemporaryFileSwap() { Restore(); }

    // Call this first. Waits until no other build uses the compiler. Returns false if another build is still
    // using it when the time limit has expired.
    bool Reserve(int timeLimitMs, const std::function<void()> &whileWaiting = {});
    // The keys are paths relative to the installation folder, the values are the paths of the new files. If a
    // new file does not exist, the original file is kept. Returns false if a file could not be read or
    // written. m_FailedFile then contains the path of this file.
    bool Replace(const QMap<QString, QString> &files);
    bool Restore(); // also restores files that an interrupted build has replaced

    QString m_FailedFile;

private:
    const QString m_Folder; // the installation folder; ends with "/"
    const QString m_Record; // the file in which the original files are saved
    TFileLock m_Lock;
    bool m_IsReserved = false;
};

// Restores the original files of these compilers if a build has been interrupted. Call this when the
// IDE starts.
void RestoreSwappedFiles(const QStringList &compilers);
