#pragma once

#include "ide/build/BuildEngine.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/UiProcess.h"
#include "ide/project/ProjectManager.h"
#include "tests/ide/ProgramFolder.h"
#include "tests/ide/build/QuietBuildHost.h"

#include <QCoreApplication>

// Builds projects without the main window, in a program folder whose tools a test can replace.
class EngineTest : public ProgramFolderTest {
protected:
    EngineTest() {
        QFile::remove(Home.filePath("Library"));
        QDir(Home.path()).mkpath("Library/CHIPLIB");
        for (const QFileInfo &file : QDir(PROGRAM_FOLDER "/Library/CHIPLIB").entryInfoList(QDir::Files))
            QFile::link(file.filePath(), Home.filePath("Library/CHIPLIB/" + file.fileName()));
        for (const char *tool : {"generate", "otpmaker", "Listwright"})
            QFile::link(PROGRAM_FOLDER "/" + QString(tool), Home.filePath(tool));
        EXPECT_TRUE(Chip.Load(TChipProperty::FilePath("Corvo01")));
        Project.m_ProjectFolder = Folder.path();
        Project.m_ProjectName = "Demo.prj";
        Project.m_ChipType = "Corvo01";
        Project.m_Compiler = "ASM";
        Project.m_ConfigValue = 0x3618;
        Host.ToolTimeLimitMs = 100'000; // long enough for a busy machine
    }

    void AddSource(const QString &name, const QByteArray &text = "main: ret\n") {
        Write(name, text);
        Project.AddFile(name);
    }
    // Replaces a tool with a shell script. If the script is empty, only deletes the tool.
    void Replace(const QString &tool, const QByteArray &script) {
        const QString path = Home.filePath(tool);
        QFile::remove(path);
        if (script.isEmpty()) return;
        ASSERT_TRUE(WriteFile(path, "#!/bin/sh\n" + script));
        QFile::setPermissions(path, QFile::ReadOwner | QFile::ExeOwner);
    }
    bool Build() {
        TBuildEngine engine(Host, Project, Chip, Ui);
        const bool isBuilt = engine.BuildProject();
        Result = std::move(engine.Result);
        return isBuilt;
    }

    int Count = 0;
    QCoreApplication Application{Count, nullptr}; // provides the IDE's version
    TProjectManager Project;
    TChipProperty Chip;
    TUiProcess Ui;
    TQuietBuildHost Host;
    TBuildResult Result;
};
