#include "ide/editor/ui/FunctionCommands.h"

#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "platform/Paths.h"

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
    m_Revisions.clear();
    m_ListedAt = m_Window.Pages.LineHistory.Revision();
    ShowFunctions();
}

void TFunctionCommands::RefreshFunctionsOf(const TEditor &page) {
    m_Revisions[page.GetFileName()] = m_Window.Pages.LineHistory.Revision();
    if (m_FunctionObject.Update(page.GetFileName(), LinesOf(page))) ShowFunctions();
}

void TFunctionCommands::ShowFunctions() {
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
    const TEditor *page = m_Window.Pages.OpenFileInPage(item.FileName);
    if (!page) return;
    // RefreshFunctionsOf() does not update the list if the project and the page use different paths for the
    // same file, because one of them is a symbolic link.
    const bool isListedName = SameFile(item.FileName, page->GetFileName());
    const int revision = isListedName ? m_Revisions.value(page->GetFileName(), m_ListedAt) : m_ListedAt;
    m_Window.Pages.OpenFileAtLine(
        item.FileName, m_Window.Pages.LineHistory.LineNow(page->GetFileName(), item.Line, revision));
}
