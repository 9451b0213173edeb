#pragma once

#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "tests/Printers.h"

#include <QFile>
#include <QTemporaryDir>

// A program folder with the sample chips, and a folder for projects.
class ProgramFolderTest : public testing::Test {
protected:
    ProgramFolderTest() {
        for (const char *name : {"ChipList", "Include", "chiplist.ini", "ChipFiles.ini"})
            QFile::link(QString(PROGRAM_FOLDER "/") + name, m_Home.filePath(name));
        qputenv("ZENTRA_HOME", m_Home.path().toUtf8());
    }
    ~ProgramFolderTest() override { qunsetenv("ZENTRA_HOME"); }

    QString Path(const QString &name) const { return m_Folder.filePath(name); }
    QByteArray Content(const QString &name) const { return ReadFile(Path(name)).value_or("(none)"); }
    void Write(const QString &name, const QByteArray &content) {
        ASSERT_TRUE(WriteFile(Path(name), content));
    }

    QTemporaryDir m_Home, m_Folder;
    TScriptedDialogs m_Dialogs;
};
