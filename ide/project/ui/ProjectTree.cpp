// Part of TProjectTreeCommands: showing the tree and selecting its nodes.

#include "ide/project/ProjectManager.h"
#include "ide/project/ui/ProjectTreeCommands.h"
#include "ide/shell/ui/MainWindow.h"
#include "platform/Paths.h"
#include "platform/controls/PlainToolTip.h"

#include <QDir>
#include <QGuiApplication>
#include <QHash>
#include <QPainter>
#include <QTreeWidgetItemIterator>

// A file's node stores the file's project entry in this role. Nodes without an entry are groups, or the root,
// which has no parent.
enum { EntryRole = Qt::UserRole };

static QString EntryOfNode(const QTreeWidgetItem *node) {
    return node ? node->data(0, EntryRole).toString() : QString();
}
static bool ShowsEntry(const QTreeWidgetItem *node, const QString &entry) {
    const QString own = EntryOfNode(node);
    return !own.isEmpty() && SameFile(own, entry);
}

// Returns an icon that becomes white in the selected row, because the thin coloured lines of the theme's
// icons are hard to see there.
static QIcon Icon(const QString &name) {
    const QPixmap normal = QIcon::fromTheme(name).pixmap(16);
    QPixmap selected = normal;
    QPainter painter(&selected);
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(selected.rect(), Qt::white);
    painter.end();
    QIcon icon(normal);
    icon.addPixmap(selected, QIcon::Selected);
    return icon;
}

static QString IconNameOf(const QString &file) {
    static const std::pair<const char *, const char *> icons[] = {{".C", "text-x-csrc"},
                                                                  {".H", "text-x-chdr"},
                                                                  {".ASM", "show-gpu-effects"},
                                                                  {".INC", "text-x-hex"},
                                                                  {".LIB", "application-x-archive"},
                                                                  {".LPP", "application-x-archive"},
                                                                  {".O", "code-block"},
                                                                  {".P1", "code-block"},
                                                                  {".LCD", "image-x-generic"}};
    const QString extension = ExtensionOf(file).toUpper();
    for (const auto &[listed, icon] : icons)
        if (extension == listed) return icon;
    return "text-x-generic";
}

void TProjectTreeCommands::ShowProjectTree() {
    m_Window.Current.Project->ShowInTreeView(
        [this](const QString &root, const auto &groups) { DrawProjectTree(root, groups); });
}

void TProjectTreeCommands::PaintProjectTree() {
    QHash<QString, QIcon> icons; // so that each icon is only painted once
    for (QTreeWidgetItemIterator node(m_Window.TreeView_Project); *node; ++node) {
        const QString entry = EntryOfNode(*node);
        const bool isGroup = entry.isEmpty() && (*node)->parent();
        QString name = "folder-development"; // the root
        if (isGroup) name = "folder";
        if (!entry.isEmpty()) name = IconNameOf(entry);
        QIcon &icon = icons[name];
        if (icon.isNull()) icon = Icon(name);
        (*node)->setIcon(0, icon);
        if (isGroup && !(*node)->childCount())
            (*node)->setForeground(0, QGuiApplication::palette().brush(QPalette::PlaceholderText));
    }
}

void TProjectTreeCommands::ClearProjectTree() { m_Window.TreeView_Project->clear(); }

void TProjectTreeCommands::DrawProjectTree(const QString &root,
                                           const std::vector<const TDataList *> &groups) {
    QTreeWidget &tree = *m_Window.TreeView_Project;
    const TProjectManager &project = *m_Window.Current.Project;
    // Fill the root node before it is added to the tree, so that the tree is only updated once.
    auto *top = new QTreeWidgetItem(QStringList(root));
    top->setToolTip(0, PlainToolTip(QDir::toNativeSeparators(project.ProjectFile())));
    for (const TDataList *group : groups) {
        auto *node = new QTreeWidgetItem(top, {group->m_Caption});
        for (const QString &entry : *group) {
            auto *file = new QTreeWidgetItem(node, {QDir::toNativeSeparators(entry)});
            file->setData(0, EntryRole, entry);
            file->setToolTip(0, PlainToolTip(QDir::toNativeSeparators(project.AbsolutePath(entry))));
        }
    }
    const QString selected = SelectedEntry();
    tree.clear();
    tree.addTopLevelItem(top);
    PaintProjectTree();
    tree.expandAll();
    MarkMainFile();
    // C projects have no main file. In this case, nothing is selected, and the Delete key has no effect.
    SelectEntry(project.m_MainFile);
    // Otherwise, keep the file that the user has selected, because he may press Delete next. For example, he
    // replaces a file: he selects it, adds the new one, and then removes the old one.
    if (SelectedNode()) SelectEntry(selected);
}

void TProjectTreeCommands::MarkMainFile() {
    const QString mainFile = m_Window.Current.Project->m_MainFile;
    for (QTreeWidgetItemIterator node(m_Window.TreeView_Project); *node; ++node) {
        const bool isMainFile = ShowsEntry(*node, mainFile);
        if ((*node)->font(0).bold() == isMainFile) continue;
        QFont font = m_Window.TreeView_Project->font();
        font.setBold(isMainFile);
        (*node)->setFont(0, font);
    }
}

QTreeWidgetItem *TProjectTreeCommands::SelectedNode() const {
    return m_Window.TreeView_Project->selectedItems().value(0);
}

QString TProjectTreeCommands::SelectedEntry() const { return EntryOfNode(SelectedNode()); }

QString TProjectTreeCommands::SelectedGroup() const {
    const QTreeWidgetItem *node = SelectedNode();
    return node && node->parent() && SelectedEntry().isEmpty() ? node->text(0) : QString();
}

void TProjectTreeCommands::SelectEntry(const QString &entry) {
    for (QTreeWidgetItemIterator node(m_Window.TreeView_Project); *node; ++node)
        if (ShowsEntry(*node, entry)) return m_Window.TreeView_Project->setCurrentItem(*node);
}
