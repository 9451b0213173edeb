#pragma once

#include <QSaveFile>

// Is written beside its target and takes that one's place when it is complete. It belongs to the same owner
// and group then, as far as the system allows.
class TAtomicFileWriter : public QSaveFile {
public:
    using QSaveFile::QSaveFile;
    bool open(OpenMode mode) override;
    [[nodiscard]] bool Store(); // all that was written so far has its place on the disk
    [[nodiscard]] bool commit() { return Store() && QSaveFile::commit(); }
};
