#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/PanelCommands.h"
#include "ide/editor/EditCommands.h"
#include "ide/editor/Editor.h"
#include "ide/project/ProjectCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"
#include "ide/shell/Messages.h"
#include "ide/variables/VariableCommands.h"
#include "platform/Dialogs.h"

#include <QFileInfo>

void TProjectCommands::StoreOpenedFilesInProject() {
    if (!m_Window.Open.Project) return;
    QStringList files;
    for (const TEditor *editor : m_Window.Pages.Editors())
        if (editor->GetInProject()) files << editor->GetFileName();
    m_Window.Open.Project->StoreOpenedFiles(files);
}

void TProjectCommands::StoreBreakpointsInProject() {
    if (m_Window.Open.Project && m_Window.Debugger)
        m_Window.Open.Project->m_Breakpoint = m_Window.Debugger->GetAllBreakpoints();
}

// By the planes of the symbol views.
static QStringList TProjectManager::*const WatchLists[] = {
    &TProjectManager::m_FPlane1, &TProjectManager::m_FPlane2, &TProjectManager::m_FPlane3,
    &TProjectManager::m_FPlane4, &TProjectManager::m_RPlane};

void TProjectCommands::StoreWatchListsInProject() {
    if (!m_Window.Open.Project) return;
    for (size_t i = 0; i < m_Window.Panels->m_SymbolViews.size(); ++i) {
        const TEQUWatchVirtualTreeView &view = m_Window.Panels->m_SymbolViews[i];
        const QStringList names = view.GetWatchedNames();
        // Who chose none sees all, also those that the next build adds.
        (*m_Window.Open.Project).*WatchLists[i] = names == view.GetDefinedNames() ? QStringList() : names;
    }
}

void TProjectCommands::LoadWatchListsFromProject() {
    const TProjectManager &project = *m_Window.Open.Project;
    m_Window.Panels->LoadEquRamSymbols(project.m_ProjectFolder, project.m_AsmFiles + project.m_IncludeFiles);
    for (size_t i = 0; i < m_Window.Panels->m_SymbolViews.size(); ++i)
        m_Window.Panels->m_SymbolViews[i].ShowSelectedSymbols(project.*WatchLists[i]);
    m_Window.Panels->ShowWholeSymbols();
}

void TProjectCommands::StoreWorkState() {
    StoreOpenedFilesInProject();
    StoreBreakpointsInProject();
    StoreWatchListsInProject();
    if (m_Window.Open.Project) m_Window.Open.Project->StoreWatchVariables(m_Window.Variables->WatchNames());
    m_Window.Edit->SaveBookmarksToProject();
}

QByteArray TProjectCommands::ProjectContent() const {
    return m_Window.Open.Project->FileContent(m_Window.Open.Chip->FPlane3->Size,
                                              m_Window.Open.Chip->FPlane4->Size);
}

// The file may have been edited as a text, here or by another program.
bool TProjectCommands::MayWriteProject() {
    const QString path = m_Window.Open.Project->ProjectFile();
    return TEditor::FileAge(path) == m_ProjectFileAge || AskOverwriteFile(path) == mrYes;
}

bool TProjectCommands::SaveProject() {
    if (!m_Window.Open.Project) return true;
    StoreWorkState();
    const TProjectManager &project = *m_Window.Open.Project;
    const QString path = project.ProjectFile();
    const QByteArray content = ProjectContent();
    if (content != m_StoredProject || !QFileInfo::exists(path)) {
        if (!MayWriteProject() ||
            !project.SaveToFile(path, m_Window.Open.Chip->FPlane3->Size, m_Window.Open.Chip->FPlane4->Size))
            return false;
        m_StoredProject = content;
        m_ProjectFileAge = TEditor::FileAge(path);
        m_Window.Pages.ReloadProjectFileEditor();
    }
    m_Window.Open.IsModified = false;
    RememberRecentProject(path);
    return true;
}
