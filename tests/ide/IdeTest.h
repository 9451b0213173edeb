#pragma once

#include "ide/shell/Forms.h"
#include "ide/shell/MainWindow.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "tests/Printers.h"
#include "tests/Windows.h"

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

    QString File(const QString &name) const { return Folder.filePath(name); }
    QString Write(const QString &name, const QByteArray &content = "; text\n") const {
        EXPECT_TRUE(QDir().mkpath(QFileInfo(File(name)).path()) && WriteFile(File(name), content));
        return File(name);
    }
    // A project that lists these files; nothing is written.
    TProjectManager NewProject(const QStringList &files, const QString &compiler = "ASM") const {
        TProjectManager project;
        project.m_ProjectFolder = Folder.path();
        project.m_Compiler = compiler;
        project.m_Version = "Ver C 1.0";
        project.m_ChipType = "Corvo01";
        for (const QString &file : files)
            project.AddFile(file);
        return project;
    }

    QTemporaryDir Home, Folder; // of the program, and of the user's files
    TScriptedDialogs Dialogs;
    std::unique_ptr<TForm_MainWindow> Window;
    std::vector<std::unique_ptr<QWidget>> Forms;
};
