#include "ide/editor/FunctionCommands.h"

#include "ide/editor/Editor.h"
#include "ide/editor/SearchCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"

#include <QDir>

void TFunctionCommands::BindCommands() {
    m_Window.BindOpening(m_Window.ListBox_FunctionList, &QListWidget::itemDoubleClicked, this,
                         &TFunctionCommands::ListBox_FunctionListDblClick);
}

QScopeGuard<std::function<void()>> TFunctionCommands::RefreshOnce() {
    ++m_Guards;
    return qScopeGuard(std::function<void()>([this] {
        if (--m_Guards == 0 && m_IsOutdated) RefreshFunctionList();
    }));
}

void TFunctionCommands::RefreshFunctionList() {
    m_IsOutdated = m_Guards > 0;
    if (m_IsOutdated) return;
    const auto &project = m_Window.Open.Project;
    const auto typed = [this](const QString &path) -> std::optional<QStringList> {
        const TEditor *page = m_Window.Pages.FindEditor(path);
        if (!page || !page->HasTypedText()) return {};
        QStringList lines;
        for (int line = 1; line <= page->LineCount(); ++line)
            lines << page->LineText(line);
        return lines;
    };
    QStringList sources;
    for (const QString &entry : project ? project->m_CFiles : TDataList())
        sources << project->FullPath(entry);
    m_FunctionObject = TFunctionObject(sources, typed);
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
    m_Window.Search->OpenPlace(*m_Window.ListBox_FunctionList, item.FileName, item.Line);
}
