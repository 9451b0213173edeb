#pragma once

#include "ide/debugger/DebugState.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "tests/Windows.h"
#include "tests/ide/ProgramFolder.h"

// The whole IDE with its main window. The test's CMake line needs "USES ide_test".
class IdeTest : public ProgramFolderTest {
protected:
    IdeTest() { Start(); }
    ~IdeTest() override { Stop(); }

    void Start();
    void Stop();

    bool OpenProject(const QString &path);
    void CloseProject(); // without saving

    // A project that lists these files; nothing is written.
    TProjectManager NewProject(const QStringList &files, const QString &compiler = "ASM") const {
        TProjectManager project;
        project.m_ProjectFolder = Folder.path();
        project.m_Compiler = compiler;
        project.m_Version = "Ver C 1.0";
        project.m_ChipType = "Corvo01";
        project.m_LCDVesion = "v20"; // the older LCD editor would open a window for each project
        for (const QString &file : files)
            project.AddFile(file);
        return project;
    }

    std::unique_ptr<TForm_MainWindow> Window;
    std::vector<std::unique_ptr<QWidget>> Forms;
};
