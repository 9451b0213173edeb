#pragma once

#include "platform/Files.h"
#include "tests/Printers.h"

#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>

// A temporary folder for the files of one test.
struct TTestFolder {
    QString File(const QString &name) const { return Folder.filePath(name); }
    QByteArray Content(const QString &name) const { return ReadFile(File(name)).value_or("(none)"); }
    QString Write(const QString &name, const QByteArray &content = "; text\n") const {
        EXPECT_TRUE(QDir().mkpath(QFileInfo(File(name)).path()) && WriteFile(File(name), content));
        return File(name);
    }

    QTemporaryDir Folder;
};
