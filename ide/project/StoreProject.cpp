#include "ide/chip/ChipProperty.h"
#include "ide/editor/Editor.h"
#include "ide/shell/MainWindow.h"
#include "platform/Dialogs.h"

#include <QFileInfo>

void TProjectCommands::StoreOpenedFilesInProject() {
    if (!m_pProjectManager) return;
    QStringList files;
    for (const TEditor *editor : m_Window.Editors())
        if (editor->GetInProject()) files << editor->GetFileName();
    m_pProjectManager->StoreOpenedFiles(files);
}

void TProjectCommands::StoreBreakpointsInProject() {
    if (m_pProjectManager && m_Window.m_pDebuggerManager)
        m_pProjectManager->m_Breakpoint = m_Window.m_pDebuggerManager->GetAllBreakpoints();
}

// By the planes of the symbol views.
static QStringList TProjectManager::*const WatchLists[] = {
    &TProjectManager::m_FPlane1, &TProjectManager::m_FPlane2, &TProjectManager::m_FPlane3,
    &TProjectManager::m_FPlane4, &TProjectManager::m_RPlane};

void TProjectCommands::StoreWatchListsInProject() {
    if (!m_pProjectManager) return;
    for (size_t i = 0; i < m_Window.m_SymbolViews.size(); ++i) {
        const TEQUWatchVirtualTreeView &view = m_Window.m_SymbolViews[i];
        const QStringList names = view.GetWatchedNames();
        // Who chose none sees all, also those that the next build adds.
        (*m_pProjectManager).*WatchLists[i] = names == view.GetDefinedNames() ? QStringList() : names;
    }
}

void TProjectCommands::LoadWatchListsFromProject() {
    const TProjectManager &project = *m_pProjectManager;
    m_Window.LoadEquRamSymbols(project.m_ProjectFolder, project.m_AsmFiles + project.m_IncludeFiles);
    for (size_t i = 0; i < m_Window.m_SymbolViews.size(); ++i)
        m_Window.m_SymbolViews[i].ShowSelectedSymbols(project.*WatchLists[i]);
    m_Window.ShowWholeSymbols();
}

void TProjectCommands::StoreWorkState() {
    StoreOpenedFilesInProject();
    StoreBreakpointsInProject();
    StoreWatchListsInProject();
    if (m_pProjectManager) m_pProjectManager->StoreWatchVariables(m_Window.WatchNames());
    m_Window.SaveBookmarksToProject();
}

QByteArray TProjectCommands::ProjectContent() const {
    return m_pProjectManager->FileContent(m_pChipProperty->FPlane3->Size, m_pChipProperty->FPlane4->Size);
}

// The file may have been edited as a text, here or by another program.
bool TProjectCommands::MayWriteProject() {
    const QString path = m_pProjectManager->ProjectFile();
    return TEditor::FileAge(path) == m_ProjectFileAge || m_Window.AskOverwriteFile(path) == mrYes;
}

bool TProjectCommands::SaveProject() {
    if (!m_pProjectManager) return true;
    StoreWorkState();
    const TProjectManager &project = *m_pProjectManager;
    const QString path = project.ProjectFile();
    const QByteArray content = ProjectContent();
    if (content != m_StoredProject || !QFileInfo::exists(path)) {
        if (!MayWriteProject() ||
            !project.SaveToFile(path, m_pChipProperty->FPlane3->Size, m_pChipProperty->FPlane4->Size))
            return false;
        m_StoredProject = content;
        m_ProjectFileAge = TEditor::FileAge(path);
        m_Window.ReloadProjectFileEditor();
    }
    m_bProjectModified = false;
    m_Window.RememberRecentProject(path);
    return true;
}
