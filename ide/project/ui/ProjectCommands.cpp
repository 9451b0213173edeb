#include "ide/project/ui/ProjectCommands.h"

#include "ide/chip/ChipProperty.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/project/LoadedProject.h"
#include "ide/project/OldProject.h"
#include "ide/project/ProjectManager.h"
#include "ide/project/ui/NewProjectWindow.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/shell/ui/RecentMenu.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"

#include <QFileInfo>

void TProjectCommands::BindCommands() {
    using T = TProjectCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_FileNewLibrary, this, &T::MainMenu_FileNewLibraryClick);
    w.Bind(w.MainMenu_FileNewProject, this, &T::MainMenu_FileNewProjectClick);
    w.Bind(w.MainMenu_FileOpenProject, this, &T::MainMenu_FileOpenProjectClick);
    w.Bind(w.MainMenu_FileSaveProject, this, &T::MainMenu_FileSaveProjectClick);
    w.Bind(w.MainMenu_FileSaveProjectAs, this, &T::MainMenu_FileSaveProjectAsClick);
    w.Bind(w.MainMenu_FileCloseAll, this, &T::MainMenu_FileCloseAllClick);
    w.Bind(w.Timer_ReloadFile, &TTimer::timeout, this, &T::Timer_ReloadFileTimer);
}

void TProjectCommands::MainMenu_FileNewProjectClick() { AskForNewProject(false); }
void TProjectCommands::MainMenu_FileNewLibraryClick() { AskForNewProject(true); }

void TProjectCommands::AskForNewProject(bool library) {
    TForm_NewProjectWindow &form = *Form_NewProjectWindow;
    form.SetProjectMode(!library);
    if (form.ShowModal() != mrOk) return;
    m_Window.Target->StopThen([=, this] {
        const TNewProject wanted = Form_NewProjectWindow->m_NewProject;
        const bool created = library ? NewOrOpenLibraryProject(wanted.Chip, wanted.Name, wanted.Location)
                                     : NewOrOpenProject(false, {}, wanted.Chip, wanted.Name, wanted.Location);
        if (!created) return;
        m_Window.activateWindow();
        if (wanted.InsertMainFile && !wanted.MainFile.isEmpty())
            m_Window.Pages.OpenFileInPage(wanted.MainFile);
    });
}

void TProjectCommands::MainMenu_FileOpenProjectClick() {
    const TProjectManager *project = m_Window.Current.Project.get();
    QString path = AskForFile(
        {.Caption = GetLangFileMenu(g_iLanguage, 5),
         .Folder = project ? project->m_ProjectFolder : FolderOf(m_Window.Settings.m_asRecentProjects[0]),
         .Filters = "Project files (*.prj)"});
    if (path.isEmpty()) return;
    if (QFileInfo(path).isFile())
        m_Window.Target->StopThen([=, this] { OpenProject(path); });
    else
        ShowFileNotFoundMessage(path);
}

bool TProjectCommands::ConvertOld(const QString &path) {
    switch (ConvertOldProject(path, m_Window.Brand, Form_NewProjectWindow->m_ChipList)) {
    case TConversion::Done:
        ShowMessageWindow("Lumra convert to Zentra project success, please set main file and config.");
        return true;
    case TConversion::Unsupported:
        ShowMessageWindow("Unsupported project format.");
        return false;
    case TConversion::NotWritten:
        ShowCannotWriteMessage(path);
    }
    return false;
}

void TProjectCommands::OpenProject(const QString &path) {
    bool old = IsOldFormatProjectFile(path);
    if (old && !ConvertOld(path)) return;
    if (!NewOrOpenProject(true, path, {}, {}, {})) return;
    m_Window.activateWindow();
    const TProjectManager &project = *m_Window.Current.Project;
    for (int notice : ChipNotices(project, *m_Window.Current.Chip, m_Window.Brand))
        ShowMessageBox({}, GetLangImportantMessage(g_iLanguage, notice));
    if (old) m_Window.MainMenu_ProjectProjectSettings->trigger(); // the user should check the main file there
}

void TProjectCommands::MainMenu_FileSaveProjectClick() {
    if (m_Window.Current.Project) (void)SaveProject();
}

void TProjectCommands::MainMenu_FileSaveProjectAsClick() {
    const TProjectManager *project = m_Window.Current.Project.get();
    if (!project) return;
    QString path = AskForFile({.Caption = GetLangFileMenu(g_iLanguage, 12),
                               .Folder = project->m_ProjectFolder,
                               .Filters = "project file (*.prj)",
                               .Kind = TFileQuestion::SaveFile});
    if (path.isEmpty() || AskOverwriteFile(path) != mrYes) return;
    const TChipProperty &chip = *m_Window.Current.Chip;
    if (!ProjectToStore().SaveToFile(path, chip.FPlane3->Size, chip.FPlane4->Size)) return;
    if (!SameFile(path, project->ProjectFile())) {
        m_Window.ShowOutput();
        m_Window.ShowOutputLine(project->m_ProjectName + " is still open.");
        return m_Window.ShowOutputLine("The source files also belong to " + path);
    }
    m_ProjectFile = TFileChangeDetector(path);
    m_StoredProject.clear(); // so that SaveProject() also writes the current breakpoints, pages and so on
    (void)SaveProject();
}

void TProjectCommands::MainMenu_FileCloseAllClick() {
    m_Window.Target->StopThen([this] {
        if (SaveAndCloseProject())
            m_Window.PageControl_WIP->setCurrentWidget(m_Window.TabSheet_ICEStatusStack);
    });
}

// ---- the recent projects
void TProjectCommands::RememberRecentProject(const QString &path) {
    if (!AddRecent(m_Window.Settings.m_asRecentProjects, path)) return;
    BuildRecentProjectMenu();
    m_Window.SaveIDESettingFile();
}

void TProjectCommands::BuildRecentProjectMenu() {
    BuildRecentMenu(*m_Window.MainMenu_FileRecentProject->menu(), m_Window.Settings.m_asRecentProjects,
                    [this](const QString &path) {
                        if (QFileInfo(path).isFile())
                            m_Window.Target->StopThen([=, this] { OpenProject(path); });
                        else
                            ShowMessageWindow(txCannotLoadProject);
                    });
}
