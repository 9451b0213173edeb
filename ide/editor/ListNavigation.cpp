#include "ide/build/BuildCommands.h"
#include "ide/debugger/SourceCommands.h"
#include "ide/editor/EditCommands.h"
#include "ide/editor/Editor.h"
#include "ide/editor/FileCommands.h"
#include "ide/editor/OutputPlace.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"

void TFileCommands::ListBox_FunctionListDblClick() {
    const int row = m_Window.ListBox_FunctionList->currentRow();
    if (row < 0) return;
    const auto &item = m_Window.Edit->m_FunctionObject.Items()[row];
    m_Window.Pages.OpenFileAtLine(item.FileName, item.Line);
}

void TFileCommands::ListBox_SearchResultDblClick() {
    const int row = m_Window.ListBox_SearchResult->currentRow();
    if (row < 0) return;
    const auto &item = m_Window.Edit->m_pSearchResultAndOutput->Items()[row];
    m_Window.Pages.OpenFileAtLine(item.FileName, item.Line);
}

void TFileCommands::ListBox_OutputDblClick() {
    const QListWidget &list = *m_Window.ListBox_Output;
    if (!m_Window.Open.Project || list.currentRow() < 1) return; // the first line is the headline
    QString line = list.currentItem()->text();
    if (auto place = PlaceOfOutputLine(line)) {
        if (m_Window.Pages.OpenFileAtLine(place->File, place->Line))
            m_Window.Source->SetHighlightLine(place->File, place->Line);
    } else if (line.contains("LINK: Error: Program Address Conflict") || line.contains("or Overlap")) {
        m_Window.Build->ShowMemoryOverlapList(line);
    }
}
