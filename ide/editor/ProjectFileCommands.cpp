#include "ide/chip/ChipProperty.h"
#include "ide/project/NewProjectWindow.h"
#include "ide/project/OldProject.h"
#include "ide/project/OpenedProject.h"
#include "ide/shell/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"

#include <QFileInfo>

void TFileCommands::MainMenu_FileNewProjectClick() { CreateProject(false); }
void TFileCommands::MainMenu_FileNewLibraryClick() { CreateProject(true); }

void TFileCommands::CreateProject(bool library) {
    TForm_NewProjectWindow &form = *Form_NewProjectWindow;
    form.Tell = [this](int message) { m_Window.ShowMessageWindow(message); };
    form.AskOverwriteFile = [this](const QString &path) { return m_Window.AskOverwriteFile(path); };
    form.SetProjectMode(!library);
    if (form.ShowModal() != mrOk) return;
    m_Window.EndRun([=, this] {
        const TNewProject wanted = Form_NewProjectWindow->m_NewProject;
        const bool created =
            library ? m_Window.NewOrOpenLibraryProject(wanted.Chip, wanted.Name, wanted.Location)
                    : m_Window.NewOrOpenProject(false, {}, wanted.Chip, wanted.Name, wanted.Location);
        if (!created) return;
        m_Window.activateWindow();
        if (wanted.InsertMainFile && !wanted.MainFile.isEmpty()) OpenFileInPage(wanted.MainFile);
    });
}

void TFileCommands::MainMenu_FileOpenProjectClick() {
    const TProjectManager *project = m_Window.m_pProjectManager.get();
    QString path = AskForFile(
        {.Caption = GetLangFileMenu(g_iLanguage, 5),
         .Folder = project ? project->m_ProjectFolder : FolderOf(m_Window.m_Settings.m_asRecentProjects[0]),
         .Filters = "Project files (*.prj)"});
    if (path.isEmpty()) return;
    if (QFileInfo(path).isFile())
        m_Window.EndRun([=, this] { OpenProject(path); });
    else
        m_Window.ShowFileNotFoundMessage(path);
}

bool TFileCommands::ConvertOld(const QString &path) {
    switch (ConvertOldProject(path, Form_NewProjectWindow->m_ChipList)) {
    case TConversion::Done:
        m_Window.ShowMessageWindow(
            "Lumra convert to Zentra project success, please set main file and config.");
        return true;
    case TConversion::Unsupported:
        m_Window.ShowMessageWindow("Unsupported project format.");
        return false;
    case TConversion::NotWritten:
        m_Window.ShowCannotWriteMessage(path);
    }
    return false;
}

void TFileCommands::OpenProject(const QString &path) {
    bool old = IsOldFormatProjectFile(path);
    if (old && !ConvertOld(path)) return;
    if (!m_Window.NewOrOpenProject(true, path, {}, {}, {})) return;
    m_Window.activateWindow();
    const TProjectManager &project = *m_Window.m_pProjectManager;
    for (int notice : ChipNotices(project, m_Window.m_UiProcess))
        ShowMessageBox({}, GetLangImportantMessage(g_iLanguage, notice));
    if (old) m_Window.MainMenu_ProjectProjectSettings->trigger(); // the main file is still to be chosen
}

void TFileCommands::MainMenu_FileSaveProjectClick() {
    if (m_Window.m_pProjectManager) (void)m_Window.SaveProject();
}

void TFileCommands::MainMenu_FileSaveProjectAsClick() {
    const TProjectManager *project = m_Window.m_pProjectManager.get();
    if (!project) return;
    QString path = AskForFile({.Caption = GetLangFileMenu(g_iLanguage, 12),
                               .Folder = project->m_ProjectFolder,
                               .Filters = "project file (*.prj)",
                               .Kind = TFileQuestion::SaveFile});
    if (path.isEmpty() || m_Window.AskOverwriteFile(path) != mrYes) return;
    if (SameFile(path, project->ProjectFile())) return void(m_Window.SaveProject());
    const TChipProperty &chip = *m_Window.m_pChipProperty;
    project->SaveToFile(path, chip.FPlane3->Size, chip.FPlane4->Size);
}

void TFileCommands::MainMenu_FileCloseAllClick() {
    m_Window.EndRun([this] {
        if (m_Window.SaveAndCloseProject())
            m_Window.PageControl_WIP->setCurrentWidget(m_Window.TabSheet_ICEStatusStack);
    });
}
