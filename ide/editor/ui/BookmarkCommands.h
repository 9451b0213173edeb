#pragma once

#include "ide/editor/Bookmarks.h"
#include "ide/editor/ui/BookmarkMarks.h"

#include <array>
#include <memory>
#include <vector>

class TForm_MainWindow;

// The bookmarks of the open project.
class TBookmarkCommands {
public:
    explicit TBookmarkCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void PopupMenu_SetBookmarksClick(int slot);
    void PopupMenu_GotoBookmarksClick(int slot);
    void PopupMenu_ClearBookmarksClick();
    void LoadBookmarksFromProject();
    void SaveBookmarksToProject(); // into the model only
    void ShowBookmarks();          // also after lines have moved
    void RefreshBookmarkMarks();   // after a page has come or got another file name

private:
    TBookmarks BookmarksNow() const;

    TForm_MainWindow &m_Window;
    TBookmarks m_Bookmarks;                                       // each as it was set,
    std::array<int, TBookmarks::Count> m_Revisions{};             // at its moment of the moved lines
    std::vector<std::unique_ptr<TBookmarkMarks>> m_BookmarkMarks; // one for each page that has any
};
