#pragma once

#include "ide/shell/Forms.h"
#include "ide/shell/MainWindow.h"
#include "platform/Dialogs.h"
#include "tests/Printers.h"
#include "tests/WindowTest.h"

#include <QDir>
#include <QTemporaryDir>

// The whole IDE with its main window, in a program folder of its own, with nobody at the keyboard:
// Dialogs answers what a test scripts.
class IdeTest : public testing::Test {
protected:
    IdeTest() {
        for (const QFileInfo &entry :
             QDir(PROGRAM_FOLDER).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot))
            if (entry.isDir() || QStringList({"xml", "ini", "kws", "ico"}).contains(entry.suffix()))
                QFile::link(entry.filePath(), Home.filePath(entry.fileName()));
        QFile::remove(Home.filePath("default.ini"));
        qputenv("ZENTRA_HOME", Home.path().toUtf8());
        Start();
    }
    ~IdeTest() override { Stop(); }

    void Start() {
        Window = std::make_unique<TForm_MainWindow>();
        Form_MainWindow = Window.get();
        Forms = CreateForms();
    }
    void Stop() {
        Window.reset();
        Form_MainWindow = nullptr;
        Forms.clear();
    }

    QTemporaryDir Home;
    TScriptedDialogs Dialogs;
    std::unique_ptr<TForm_MainWindow> Window;
    std::vector<std::unique_ptr<QWidget>> Forms;
};
