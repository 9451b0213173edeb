#pragma once

#include "ide/editor/Bookmarks.h"
#include "ide/editor/ui/BookmarkMarks.h"

#include <array>
#include <memory>
#include <vector>

class TForm_MainWindow;

// The commands for the bookmarks of the open project.
class TBookmarkCommands {
public:
    explicit TBookmarkCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void PopupMenu_SetBookmarksClick(int slot);
    void PopupMenu_GotoBookmarksClick(int slot);
    void PopupMenu_ClearBookmarksClick();
    void LoadBookmarksFromProject();
    void SaveBookmarksToProject(); // does not write the project file
    // Updates the menus and the marks in the pages. Call this after lines were inserted or deleted.
    void ShowBookmarks();
    // Updates only the marks in the pages. Call this after a page was opened or its file name has changed.
    void RefreshBookmarkMarks();

private:
    TBookmarks CurrentBookmarks() const;

    TForm_MainWindow &m_Window;
    // The bookmarks with the line numbers at which they were set, and the TLineHistory::Revision() to which
    // each line number belongs.
    TBookmarks m_Bookmarks;
    std::array<int, TBookmarks::Count> m_Revisions{};
    std::vector<std::unique_ptr<TBookmarkMarks>> m_BookmarkMarks; // one for each page with bookmarks
};
