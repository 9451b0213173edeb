#include "ide/editor/ui/FunctionCommands.h"

#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/SearchCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"

#include <QDir>

void TFunctionCommands::BindCommands() {
    m_Window.BindOpening(m_Window.ListBox_FunctionList, &QListWidget::itemDoubleClicked, this,
                         &TFunctionCommands::ListBox_FunctionListDblClick);
}

static QStringList LinesOf(const TEditor &page) {
    QStringList lines;
    for (int line = 1; line <= page.LineCount(); ++line)
        lines << page.LineText(line);
    return lines;
}

void TFunctionCommands::RefreshFunctionList() {
    const auto &project = m_Window.Current.Project;
    QStringList sources;
    for (const QString &entry : project ? project->m_CFiles : TDataList())
        sources << project->AbsolutePath(entry);
    m_FunctionObject = TFunctionObject(sources);
    for (const TEditor *page : m_Window.Pages.Editors())
        if (page->HasUnsavedEdits()) m_FunctionObject.Update(page->GetFileName(), LinesOf(*page));
    ShowFunctions();
}

void TFunctionCommands::RefreshFunctionsOf(const TEditor &page) {
    // ShowFunctions() lists the functions of all files, so the line numbers in the other files must be
    // current, too.
    const bool hasMoved = MoveToCurrentLines();
    if (m_FunctionObject.Update(page.GetFileName(), LinesOf(page)) || hasMoved) ShowFunctions();
}

bool TFunctionCommands::MoveToCurrentLines() {
    bool hasMoved = false;
    for (auto &item : m_FunctionObject.Items()) {
        const int line = m_Window.Pages.LineHistory.LineNow(item.FileName, item.Line, m_ListedAt);
        if (item.Line != line) hasMoved = true;
        item.Line = line;
    }
    return hasMoved;
}

void TFunctionCommands::ShowFunctions() {
    m_ListedAt = m_Window.Pages.LineHistory.Revision();
    QStringList texts;
    for (const auto &item : m_FunctionObject.Items())
        texts << QString("%1 : %2 (%3)")
                     .arg(item.Text, QDir::toNativeSeparators(item.FileName), QString::number(item.Line));
    m_Window.ListBox_FunctionList->clear();
    m_Window.ListBox_FunctionList->addItems(texts);
}

void TFunctionCommands::ListBox_FunctionListDblClick() {
    const int row = m_Window.ListBox_FunctionList->currentRow();
    if (row < 0) return;
    const auto &item = m_FunctionObject.Items()[row];
    m_Window.Search->OpenLocation(*m_Window.ListBox_FunctionList, item.FileName, item.Line);
}
