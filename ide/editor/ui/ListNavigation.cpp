// Part of TSearchCommands: opening the source lines that lists refer to.

#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/SearchCommands.h"
#include "ide/shell/ui/MainWindow.h"

void TSearchCommands::TrackListRevisions() {
    for (const QListWidget *list : {m_Window.ListBox_SearchResult, m_Window.ListBox_Output})
        QObject::connect(list->model(), &QAbstractItemModel::rowsInserted, list,
                         [this, list](const QModelIndex &, int first) {
                             if (first == 0) m_ListRevisions[list] = m_Window.Pages.LineHistory.Revision();
                         });
}

bool TSearchCommands::OpenLocation(const QListWidget &list, const QString &file, int line) {
    const TEditor *editor = m_Window.Pages.OpenFileInPage(file);
    if (!editor) return false;
    const int currentLine =
        m_Window.Pages.LineHistory.LineNow(editor->GetFileName(), line, m_ListRevisions[&list]);
    return m_Window.Pages.OpenFileAtLine(file, currentLine);
}

void TSearchCommands::ListBox_SearchResultDblClick() {
    const int row = m_Window.ListBox_SearchResult->currentRow();
    if (row < 0) return;
    const auto &item = m_pSearchResultAndOutput->Items()[row];
    OpenLocation(*m_Window.ListBox_SearchResult, item.FileName, item.Line);
}
