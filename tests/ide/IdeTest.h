#pragma once

#include "ide/debugger/DebugState.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "tests/Windows.h"
#include "tests/ide/ProgramFolder.h"

// Runs the complete IDE with its main window. The test's CMake line must contain "USES ide_test".
class IdeTest : public ProgramFolderTest {
protected:
    IdeTest() { Start(); }
    ~IdeTest() override { Stop(); }

    void Start();
    void Stop();

    bool OpenProject(const QString &path);
    void CloseProject(); // closes the project without saving it

    // Returns a project that contains these files. Does not write any file.
    TProjectManager NewProject(const QStringList &files, const QString &compiler = "ASM") const {
        TProjectManager project;
        project.m_ProjectFolder = Folder.path();
        project.m_Compiler = compiler;
        project.m_Version = "Ver C 1.0";
        project.m_ChipType = "Corvo01";
        project.m_LCDVesion = "v20"; // with "v10", each project would open the older LCD editor
        for (const QString &file : files)
            project.AddFile(file);
        return project;
    }

    std::unique_ptr<TForm_MainWindow> Window;
    std::vector<std::unique_ptr<QWidget>> Forms;
};
