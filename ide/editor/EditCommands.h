#pragma once

#include "ide/editor/BookmarkMarks.h"
#include "ide/editor/Bookmarks.h"
#include "ide/editor/FunctionObject.h"
#include "ide/editor/SearchResultAndOutput.h"
#include "platform/controls/SynEdit.h"

#include <QHash>

#include <memory>
#include <vector>

class QListWidget;
class TEditor;
class TForm_MainWindow;
struct TReplaceRun;

// Work in the pages: the Edit menu, search, bookmarks, completion, reloading.
class TEditCommands {
public:
    explicit TEditCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // ---- the Edit menu: EditCommands.cpp
    void MainMenu_EditUndoClick();
    void MainMenu_EditRedoClick();
    void MainMenu_EditCopyClick();
    void MainMenu_EditCutClick();
    void MainMenu_EditPasteClick();
    void MainMenu_EditDeleteClick();
    void MainMenu_EditSelectAllClick();
    void MainMenu_EditGoToClick();

    // ---- search: SearchCommands.cpp
    void MainMenu_EditFindClick();
    void MainMenu_EditFindPreviousClick();
    void MainMenu_EditFindNextClick();
    void MainMenu_EditFindInProjectClick();
    void MainMenu_EditFindAndReplaceClick();
    void FindInActivePage();
    void FindInProjectFiles();
    // Line n of ListBox_SearchResult is item n. Null before the first search.
    std::unique_ptr<TSearchResultAndOutput> m_pSearchResultAndOutput;

    // ---- the lists lead to their places: ListNavigation.cpp
    void ListBox_FunctionListDblClick();
    void ListBox_SearchResultDblClick();
    bool OpenPlace(const QListWidget &list, const QString &file, int line); // as it was when the list began

    // ---- functions: FunctionList.cpp. Call it when the project's C sources have changed.
    void RefreshFunctionList();
    TFunctionObject m_FunctionObject; // line n of ListBox_FunctionList is item n

    // ---- bookmarks: BookmarkCommands.cpp
    void PopupMenu_SetBookmarksClick(int slot);
    void PopupMenu_GotoBookmarksClick(int slot);
    void PopupMenu_ClearBookmarksClick();
    void LoadBookmarksFromProject();
    void SaveBookmarksToProject(); // into the model only
    void ShowBookmarks();          // also after lines have moved
    void RefreshBookmarkMarks();   // after a page has come or got another file name

    void SetEditorHighlighter(TEditor *editor); // by the file's name, in the user's own colours if wanted

    // ---- completion: CodeCompletion.cpp
    void LoadCodeCompletionKeyWords(); // of the project's chip
    void AttachCodeCompletion(); // to the pages as they are now; nothing happens while it is switched off
    void DetachCodeCompletion();

    // ---- files that other programs have changed: ReloadFiles.cpp
    void Timer_ReloadFileTimer();

private:
    void BindPlaces();
    void ShowFindWindow(QWidget *page);
    void FindText(TSynSearchOptions options);
    void ShowEndMessage(TSynSearchOptions options);
    void ReplaceAll(TReplaceRun &run);
    bool AskAndReplace(TReplaceRun &run);
    TBookmarks BookmarksNow() const;

    TForm_MainWindow &m_Window;
    TBookmarks m_Bookmarks; // as they were at that moment of the moved lines
    int m_BookmarksMoment = 0;
    QHash<const QListWidget *, int> m_FilledAt;                   // such a moment, too
    std::vector<std::unique_ptr<TBookmarkMarks>> m_BookmarkMarks; // one for each page that has any
};
