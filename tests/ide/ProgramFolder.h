#pragma once

#include "tests/ScriptedDialogs.h"
#include "tests/TestFolder.h"

// Creates two folders for each test: a program folder that looks like a new installation, and a folder for
// the user's files. The member Dialogs answers all questions in place of the user.
class ProgramFolderTest : public testing::Test, protected TTestFolder {
protected:
    ProgramFolderTest() {
        for (const QFileInfo &entry :
             QDir(PROGRAM_FOLDER).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot))
            if (entry.suffix() == "ini") // copied, because the IDE writes to some of them
                QFile::copy(entry.filePath(), Home.filePath(entry.fileName()));
            else if (entry.fileName() == "Segmira")
                continue; // contains Pixmira, which would start with each project that has an LCD
            else if (entry.isDir() || QStringList({"xml", "kws", "ico", "PAT"}).contains(entry.suffix()))
                QFile::link(entry.filePath(), Home.filePath(entry.fileName()));
        QFile::remove(Home.filePath("default.ini"));
        qputenv("ZENTRA_HOME", Home.path().toUtf8());
    }
    ~ProgramFolderTest() override { qunsetenv("ZENTRA_HOME"); }

    QTemporaryDir Home;
    TScriptedDialogs Dialogs;
};
