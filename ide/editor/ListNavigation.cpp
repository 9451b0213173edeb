#include "ide/editor/Editor.h"
#include "ide/editor/OutputPlace.h"
#include "ide/shell/MainWindow.h"

void TFileCommands::ListBox_FunctionListDblClick() {
    const int row = m_Window.ListBox_FunctionList->currentRow();
    if (row < 0) return;
    const auto &item = m_Window.m_FunctionObject.Items()[row];
    OpenFileAtLine(item.FileName, item.Line);
}

void TFileCommands::ListBox_SearchResultDblClick() {
    const int row = m_Window.ListBox_SearchResult->currentRow();
    if (row < 0) return;
    const auto &item = m_Window.m_pSearchResultAndOutput->Items()[row];
    OpenFileAtLine(item.FileName, item.Line);
}

void TFileCommands::ListBox_OutputDblClick() {
    const QListWidget &list = *m_Window.ListBox_Output;
    if (!m_Window.m_pProjectManager || list.currentRow() < 1) return; // the first line is the headline
    QString line = list.currentItem()->text();
    if (auto place = PlaceOfOutputLine(line)) {
        if (OpenFileAtLine(place->File, place->Line)) m_Window.SetHighlightLine(place->File, place->Line);
    } else if (line.contains("LINK: Error: Program Address Conflict") || line.contains("or Overlap")) {
        m_Window.ShowMemoryOverlapList(line);
    }
}
