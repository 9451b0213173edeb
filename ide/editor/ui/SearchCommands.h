#pragma once

#include "ide/editor/SearchResultAndOutput.h"
#include "platform/controls/SynEdit.h"

#include <QHash>

#include <memory>

class QListWidget;
class TEditor;
class TForm_MainWindow;

// The commands that find and replace text, in a page or in the project's files.
class TSearchCommands {
public:
    explicit TSearchCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void MainMenu_EditFindClick();
    void MainMenu_EditFindPreviousClick();
    void MainMenu_EditFindNextClick();
    void MainMenu_EditFindInProjectClick();
    void MainMenu_EditFindAndReplaceClick();
    void FindInActivePage();
    void FindInProjectFiles();
    // The results of the last search in several files, or null before the first search. Row n of
    // ListBox_SearchResult shows item n.
    std::unique_ptr<TSearchResultAndOutput> m_pSearchResultAndOutput;

    // ---- Opening the source lines that lists refer to: ListNavigation.cpp
    void ListBox_SearchResultDblClick();
    // Opens the source line that a row of "list" refers to. "line" is the line number in the list. If edits
    // have moved the line since the list was filled, opens it at its current position. Returns false if the
    // file cannot be opened.
    bool OpenLocation(const QListWidget &list, const QString &file, int line);

private:
    void TrackListRevisions();
    void ShowFindWindow(QWidget *page);
    void FindText(TSynSearchOptions options);
    void ShowEndMessage(TSynSearchOptions options);
    void ReplaceAll(TEditor &editor, TSynSearchOptions options);
    bool AskAndReplace(TEditor &editor, QList<TSynHit> &hits, TSynSearchOptions options, int answer);

    TForm_MainWindow &m_Window;
    QHash<const QListWidget *, int> m_ListRevisions; // the TLineHistory::Revision() when each list was filled
};
