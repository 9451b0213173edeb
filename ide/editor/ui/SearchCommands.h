#pragma once

#include "ide/editor/SearchResultAndOutput.h"
#include "platform/controls/SynEdit.h"

#include <QHash>

#include <memory>

class QListWidget;
class TEditor;
class TForm_MainWindow;

// Find and replace, in a page or in the project's files.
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
    // Line n of ListBox_SearchResult is item n. Null before the first search.
    std::unique_ptr<TSearchResultAndOutput> m_pSearchResultAndOutput;

    // ---- from a list to the sources: ListNavigation.cpp
    void ListBox_SearchResultDblClick();
    // For every list that names places. The line is that of the moment when the list began.
    bool OpenLocation(const QListWidget &list, const QString &file, int line);

private:
    void TrackListRevisions();
    void ShowFindWindow(QWidget *page);
    void FindText(TSynSearchOptions options);
    void ShowEndMessage(TSynSearchOptions options);
    void ReplaceAll(TEditor &editor, TSynSearchOptions options);
    bool AskAndReplace(TEditor &editor, QList<TSynHit> &hits, TSynSearchOptions options, int answer);

    TForm_MainWindow &m_Window;
    QHash<const QListWidget *, int> m_FilledAt; // a moment of the moved lines
};
