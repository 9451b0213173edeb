#pragma once

#include "tests/ScriptedDialogs.h"
#include "tests/TestFolder.h"

// A program folder of its own, with what an installation holds before its first start, a folder for the
// user's files, and nobody at the keyboard: Dialogs answers what a test scripts.
class ProgramFolderTest : public testing::Test, protected TTestFolder {
protected:
    ProgramFolderTest() {
        for (const QFileInfo &entry :
             QDir(PROGRAM_FOLDER).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot))
            if (entry.suffix() == "ini") // the program writes into some of them
                QFile::copy(entry.filePath(), Home.filePath(entry.fileName()));
            else if (entry.fileName() == "Segmira")
                continue; // else each project with an LCD would start the LCD pattern editor
            else if (entry.isDir() || QStringList({"xml", "kws", "ico", "PAT"}).contains(entry.suffix()))
                QFile::link(entry.filePath(), Home.filePath(entry.fileName()));
        QFile::remove(Home.filePath("default.ini"));
        qputenv("ZENTRA_HOME", Home.path().toUtf8());
    }
    ~ProgramFolderTest() override { qunsetenv("ZENTRA_HOME"); }

    QTemporaryDir Home;
    TScriptedDialogs Dialogs;
};
