#include "ide/editor/EditCommands.h"
#include "ide/editor/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"

#include <QDir>
#include <QHash>

void TEditCommands::PopupMenu_SetBookmarksClick(int slot) {
    TEditor *editor = m_Window.Pages.GetEditor();
    if (!editor) return;
    const auto &project = m_Window.Open.Project;
    const QString file = editor->GetFileName();
    m_Bookmarks.Set(slot, {project ? project->EntryOf(file) : file, editor->CaretY()});
    ShowBookmarks();
}

void TEditCommands::PopupMenu_GotoBookmarksClick(int slot) {
    if (auto place = m_Bookmarks.PlaceOf(slot)) m_Window.Pages.OpenFileAtLine(place->File, place->Line);
}

void TEditCommands::PopupMenu_ClearBookmarksClick() {
    m_Bookmarks.Clear();
    ShowBookmarks();
}

// The project file holds its paths with "\".
void TEditCommands::LoadBookmarksFromProject() {
    if (!m_Window.Open.Project) return;
    QStringList texts = m_Window.Open.Project->m_BookmarkList;
    m_Bookmarks.SetTexts(texts.replaceInStrings("\\", "/"));
    ShowBookmarks();
}

void TEditCommands::SaveBookmarksToProject() {
    if (!m_Window.Open.Project) return;
    QStringList texts = m_Bookmarks.Texts();
    m_Window.Open.Project->m_BookmarkList = texts.replaceInStrings("/", "\\");
}

void TEditCommands::ShowBookmarks() {
    for (int slot = 0; slot < TBookmarks::Count; ++slot) {
        QString text = QDir::toNativeSeparators(m_Bookmarks.Texts()[slot]).replace("&", "&&");
        m_Window.PopupMenu_SetBookmark[slot]->setText(text);
        m_Window.PopupMenu_GotoBookmark[slot]->setText(text);
    }
    RefreshBookmarkMarks();
}

void TEditCommands::RefreshBookmarkMarks() {
    m_BookmarkMarks.clear();
    QHash<TEditor *, QList<int>> lines;
    for (int slot = 0; slot < TBookmarks::Count; ++slot)
        if (auto place = m_Bookmarks.PlaceOf(slot))
            lines[m_Window.Pages.FindEditor(place->File)] << place->Line;
    for (TEditor *editor : m_Window.Pages.Editors()) {
        if (lines.contains(editor))
            m_BookmarkMarks.push_back(std::make_unique<TBookmarkMarks>(editor, lines[editor]));
        editor->Invalidate();
    }
}
