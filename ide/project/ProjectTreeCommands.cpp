#include "ide/project/ProjectTreeCommands.h"

#include "ide/shell/MainWindow.h"
#include "platform/Paths.h"

#include <QDir>

void TProjectTreeCommands::BindCommands() {}

void TProjectTreeCommands::ShowProjectTree() {
    TProjectManager &project = *m_Window.m_pProjectManager;
    m_Window.TreeView_Project->setToolTip(QDir::toNativeSeparators(project.m_ProjectFolder));
    project.ShowInTreeView(
        [this](const QString &root, const auto &groups) { DrawProjectTree(root, groups); });
}

void TProjectTreeCommands::ClearProjectTree() {
    m_Window.TreeView_Project->clear();
    m_Window.TreeView_Project->setToolTip({});
}

void TProjectTreeCommands::DrawProjectTree(const QString &root,
                                           const std::vector<const TDataList *> &groups) {
    m_Window.TreeView_Project->clear();
    auto *project = new QTreeWidgetItem(m_Window.TreeView_Project, {root});
    for (const TDataList *group : groups) {
        auto *node = new QTreeWidgetItem(project, {group->m_Caption});
        node->setIcon(0, QIcon::fromTheme("folder"));
        for (const QString &file : *group) {
            auto *entry = new QTreeWidgetItem(node, {QDir::toNativeSeparators(file)});
            const bool isMainFile = FileNameOf(file) == m_Window.m_pProjectManager->m_MainFile;
            entry->setIcon(0, QIcon::fromTheme(isMainFile ? "media-playback-start" : "text-x-generic"));
        }
    }
    m_Window.TreeView_Project->expandAll();
}
