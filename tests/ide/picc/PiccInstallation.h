#pragma once

#include <QDir>

// Installs a copy of the external C compiler for the test, because the IDE changes the compiler's files.
inline void InstallPicc(const QDir &home) {
    QFile::remove(home.filePath("PICC"));
    for (const char *folder : {"bin", "dat", "include", "lib"}) {
        const QString path = QString("PICC/") + folder;
        home.mkpath(path);
        for (const QFileInfo &file : QDir(PROGRAM_FOLDER "/" + path).entryInfoList(QDir::Files))
            QFile::copy(file.filePath(), home.filePath(path + "/" + file.fileName()));
    }
    QFile::link(PROGRAM_FOLDER "/Symbridge", home.filePath("Symbridge"));
}
