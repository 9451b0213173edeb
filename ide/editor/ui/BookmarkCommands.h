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
    void SaveBookmarksToProject(); // updates the project in memory, but not its file
    // Shows the current bookmarks in the menus and in the gutters of the pages. Call this after lines have
    // been inserted or deleted, because the line numbers of the bookmarks may have changed.
    void ShowBookmarks();
    // Like ShowBookmarks(), but does not update the menus. Call this after a page has been opened or its file
    // name has changed.
    void RefreshBookmarkMarks();

private:
    TBookmarks CurrentBookmarks() const;

    TForm_MainWindow &m_Window;
    // The bookmarks with the line numbers at which they were set or loaded, and the TLineHistory::Revision()
    // at that time. CurrentBookmarks() calculates the current line numbers from both.
    TBookmarks m_Bookmarks;
    std::array<int, TBookmarks::Count> m_Revisions{};
    std::vector<std::unique_ptr<TBookmarkMarks>> m_BookmarkMarks; // one for each page with bookmarks
};
