#include "ide/editor/ui/BookmarkCommands.h"

#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"

#include <QDir>
#include <QHash>

void TBookmarkCommands::BindCommands() {
    using T = TBookmarkCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.PopupMenu_ClearBookmarks, this, &T::PopupMenu_ClearBookmarksClick);
    for (int slot = 0; slot < TBookmarks::Count; ++slot) {
        w.Bind(w.PopupMenu_SetBookmark[slot], this, &T::PopupMenu_SetBookmarksClick, slot);
        w.Bind(w.PopupMenu_GotoBookmark[slot], this, &T::PopupMenu_GotoBookmarksClick, slot);
    }
}

// Returns the bookmarks with their current line numbers.
TBookmarks TBookmarkCommands::CurrentBookmarks() const {
    TBookmarks bookmarks = m_Bookmarks;
    const auto &project = m_Window.Current.Project;
    for (int slot = 0; slot < TBookmarks::Count; ++slot)
        if (const auto location = m_Bookmarks.LocationOf(slot)) {
            const QString file = project ? project->PathOnDisk(location->File) : location->File;
            const int line = m_Window.Pages.LineHistory.LineNow(file, location->Line, m_Revisions[slot]);
            if (line != location->Line) bookmarks.Set(slot, {location->File, line});
        }
    return bookmarks;
}

void TBookmarkCommands::PopupMenu_SetBookmarksClick(int slot) {
    TEditor *editor = m_Window.Pages.GetEditor();
    if (!editor) return;
    const auto &project = m_Window.Current.Project;
    const QString file = editor->GetFileName();
    m_Revisions[slot] = m_Window.Pages.LineHistory.Revision();
    m_Bookmarks.Set(slot, {project ? project->EntryOf(file) : file, editor->CaretY()});
    ShowBookmarks();
}

void TBookmarkCommands::PopupMenu_GotoBookmarksClick(int slot) {
    if (auto location = CurrentBookmarks().LocationOf(slot))
        m_Window.Pages.OpenFileAtLine(location->File, location->Line);
}

void TBookmarkCommands::PopupMenu_ClearBookmarksClick() {
    m_Bookmarks.Clear();
    ShowBookmarks();
}

void TBookmarkCommands::LoadBookmarksFromProject() {
    if (!m_Window.Current.Project) return;
    m_Bookmarks.SetTexts(m_Window.Current.Project->m_BookmarkList);
    m_Revisions.fill(m_Window.Pages.LineHistory.Revision());
    ShowBookmarks();
}

void TBookmarkCommands::SaveBookmarksToProject() {
    if (m_Window.Current.Project) m_Window.Current.Project->m_BookmarkList = CurrentBookmarks().Texts();
}

void TBookmarkCommands::ShowBookmarks() {
    const TBookmarks bookmarks = CurrentBookmarks();
    for (int slot = 0; slot < TBookmarks::Count; ++slot) {
        QString text = QDir::toNativeSeparators(bookmarks.Texts()[slot]).replace("&", "&&");
        m_Window.PopupMenu_SetBookmark[slot]->setText(text);
        m_Window.PopupMenu_GotoBookmark[slot]->setText(text);
    }
    RefreshBookmarkMarks();
}

void TBookmarkCommands::RefreshBookmarkMarks() {
    m_BookmarkMarks.clear();
    const TBookmarks bookmarks = CurrentBookmarks();
    QHash<TEditor *, QList<int>> lines;
    for (int slot = 0; slot < TBookmarks::Count; ++slot)
        if (auto location = bookmarks.LocationOf(slot))
            lines[m_Window.Pages.FindEditor(location->File)] << location->Line;
    for (TEditor *editor : m_Window.Pages.Editors()) {
        if (lines.contains(editor))
            m_BookmarkMarks.push_back(std::make_unique<TBookmarkMarks>(editor, lines[editor]));
        editor->Invalidate();
    }
}
