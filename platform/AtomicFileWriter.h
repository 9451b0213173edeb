#pragma once

#include <QSaveFile>

// Writes a file without ever leaving an incomplete one: the content is written to a temporary file in the
// same folder, and commit() replaces the old file with it. The new file keeps the owner, the group and the
// access rights of the old one, as far as the system allows.
class TAtomicFileWriter : public QSaveFile {
public:
    using QSaveFile::QSaveFile;
    bool open(OpenMode mode) override;
    // Copies the owner, group and access rights of an existing file to the new file. Only root can copy all
    // of them. open() already does this with the file that commit() replaces.
    void CopyRights(const QString &oldFile);
    // Waits until all data written so far is on the disk. Returns false if the disk is full or reports an
    // error.
    [[nodiscard]] bool Store();
    [[nodiscard]] bool commit() { return Store() && QSaveFile::commit(); }
};
