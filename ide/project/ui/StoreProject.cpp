// Part of TProjectCommands: saving the project file.

#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/editor/Bookmarks.h"
#include "ide/editor/ui/BookmarkCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/project/ui/ProjectCommands.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/ui/Messages.h"
#include "ide/variables/ui/SymbolCommands.h"
#include "ide/variables/ui/VariableCommands.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Paths.h"

#include <QFileInfo>

void TProjectCommands::StoreWorkState() {
    TProjectManager &project = *m_Window.Current.Project;
    QStringList files;
    for (const TEditor *editor : m_Window.Pages.Editors())
        if (m_Window.Current.IsListedInProject(editor->GetFileName())) files << editor->GetFileName();
    project.StoreOpenedFiles(files);
    if (m_Window.Debugger) project.m_Breakpoint = m_Window.Debugger->GetBreakpointsToStore();
    project.StoreWatchVariables(m_Window.Variables->WatchNames());
    m_Window.Symbols->StoreWatchListsInProject();
    m_Window.Bookmarks->SaveBookmarksToProject();
}

// Returns a copy of the project in which breakpoints and bookmarks have the line numbers of the saved source
// files. Unsaved edits may have moved them to other lines, but the user may still discard these edits.
TProjectManager TProjectCommands::ProjectToStore() const {
    TProjectManager project = *m_Window.Current.Project;
    TLineHistory unsavedEdits;
    for (TEditor *editor : m_Window.Pages.Editors())
        if (editor->IsModified())
            for (const TLineChange &change : editor->ChangesToFile())
                unsavedEdits.Add(editor->GetFileName(), change);
    for (auto &[file, line] : project.m_Breakpoint)
        line = unsavedEdits.LineNow(AsOnDisk(file), line, 0);
    TBookmarks bookmarks;
    bookmarks.SetTexts(project.m_BookmarkList);
    for (int slot = 0; slot < TBookmarks::Count; ++slot)
        if (const auto bookmark = bookmarks.LocationOf(slot))
            bookmarks.Set(slot, {bookmark->File, unsavedEdits.LineNow(project.PathOnDisk(bookmark->File),
                                                                      bookmark->Line, 0)});
    project.m_BookmarkList = bookmarks.Texts();
    return project;
}

QByteArray TProjectCommands::ProjectContent() const {
    return ProjectToStore().FileContent(m_Window.Current.Chip->FPlane3->Size,
                                        m_Window.Current.Chip->FPlane4->Size);
}

bool TProjectCommands::SaveProject(bool isForBuild) {
    if (!m_Window.Current.Project) return true;
    StoreWorkState();
    const QString path = m_Window.Current.Project->ProjectFile();
    const QByteArray content = ProjectContent();
    const bool isDeleted = !QFileInfo::exists(path);
    // Also save if the only change is that another program has written the file. Otherwise, the next start
    // would load that program's version.
    if (content != m_StoredProject || isDeleted || m_ProjectFile.IsChanged()) {
        // The file may be missing because it does not exist in the current branch of the version control
        // system. If the user does not want it back, there is nothing to save. This is not an error, unless
        // he wants to build the project.
        if (isDeleted && AskRecreateFile(path) != mrYes) return !isForBuild;
        // Another program may have restored the file while the question was open.
        if (m_ProjectFile.IsChanged() && AskOverwriteChanged(path) != mrYes) return false;
        if (isForBuild && !WriteFile(path, content)) {
            m_Window.ReportWriteError(path);
            return true;
        }
        if (!isForBuild && !ProjectToStore().SaveToFile(path, m_Window.Current.Chip->FPlane3->Size,
                                                        m_Window.Current.Chip->FPlane4->Size))
            return false;
        m_StoredProject = content;
        m_ProjectFile = TFileChangeDetector(path, content);
        m_Window.Pages.ReloadProjectFileEditor();
    }
    m_Window.Current.IsModified = false;
    RememberRecentProject(path);
    return true;
}
