#include "ide/editor/EditCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"

#include <QDir>

void TEditCommands::RefreshFunctionList() {
    const auto &project = m_Window.Open.Project;
    m_FunctionObject =
        project ? TFunctionObject(project->m_ProjectFolder, project->m_CFiles) : TFunctionObject();
    m_Window.ListBox_FunctionList->clear();
    for (const auto &item : m_FunctionObject.Items())
        m_Window.ListBox_FunctionList->addItem(
            QString("%1 : %2 (%3)")
                .arg(item.Text, QDir::toNativeSeparators(item.FileName), QString::number(item.Line)));
}
