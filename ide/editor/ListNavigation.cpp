#include "ide/editor/EditCommands.h"
#include "ide/editor/Editor.h"
#include "ide/editor/OutputPlace.h"
#include "ide/shell/MainWindow.h"

void TEditCommands::ListBox_FunctionListDblClick() {
    const int row = m_Window.ListBox_FunctionList->currentRow();
    if (row < 0) return;
    const auto &item = m_FunctionObject.Items()[row];
    m_Window.Pages.OpenFileAtLine(item.FileName, item.Line);
}

void TEditCommands::ListBox_SearchResultDblClick() {
    const int row = m_Window.ListBox_SearchResult->currentRow();
    if (row < 0) return;
    const auto &item = m_pSearchResultAndOutput->Items()[row];
    m_Window.Pages.OpenFileAtLine(item.FileName, item.Line);
}
