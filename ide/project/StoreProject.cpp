#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/editor/BookmarkCommands.h"
#include "ide/editor/Editor.h"
#include "ide/project/ProjectCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"
#include "ide/texts/Messages.h"
#include "ide/variables/SymbolCommands.h"
#include "ide/variables/VariableCommands.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"

#include <QFileInfo>

void TProjectCommands::StoreWorkState() {
    TProjectManager &project = *m_Window.Open.Project;
    QStringList files;
    for (const TEditor *editor : m_Window.Pages.Editors())
        if (m_Window.Open.IsListedInProject(editor->GetFileName())) files << editor->GetFileName();
    project.StoreOpenedFiles(files);
    if (m_Window.Debugger) project.m_Breakpoint = m_Window.Debugger->GetAllBreakpoints();
    project.StoreWatchVariables(m_Window.Variables->WatchNames());
    m_Window.Symbols->StoreWatchListsInProject();
    m_Window.Bookmarks->SaveBookmarksToProject();
}

QByteArray TProjectCommands::ProjectContent() const {
    return m_Window.Open.Project->FileContent(m_Window.Open.Chip->FPlane3->Size,
                                              m_Window.Open.Chip->FPlane4->Size);
}

bool TProjectCommands::SaveProject(bool isForBuild) {
    if (!m_Window.Open.Project) return true;
    StoreWorkState();
    const TProjectManager &project = *m_Window.Open.Project;
    const QString path = project.ProjectFile();
    const QByteArray content = ProjectContent();
    const bool isGone = !QFileInfo::exists(path), isChanged = m_ProjectFile.IsChanged();
    // What others have written would count at the next start, also where nothing is new here.
    if (content != m_StoredProject || isGone || isChanged) {
        // Another branch may lack it for good: there is nothing to save then, and nothing to build.
        if (isGone && AskWriteAgain(path) != mrYes) return !isForBuild;
        if (isChanged && AskOverwriteChanged(path) != mrYes) return false;
        if (isForBuild && !WriteFile(path, content)) {
            m_Window.ReportUnwritten(path);
            return true;
        }
        if (!isForBuild &&
            !project.SaveToFile(path, m_Window.Open.Chip->FPlane3->Size, m_Window.Open.Chip->FPlane4->Size))
            return false;
        m_StoredProject = content;
        m_ProjectFile = TKnownFile(path);
        m_Window.Pages.ReloadProjectFileEditor();
    }
    m_Window.Open.IsModified = false;
    RememberRecentProject(path);
    return true;
}
