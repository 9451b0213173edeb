#pragma once

#include "ide/project/ProjectManager.h"

class QPoint;
class QTreeWidgetItem;
class TForm_MainWindow;

// The project tree and the Project menu.
class TProjectTreeCommands {
public:
    explicit TProjectTreeCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // ---- the tree: ProjectTree.cpp
    void ShowProjectTree();  // of the open project; follows each change of its files from then on
    void PaintProjectTree(); // in the desktop's colours
    void ClearProjectTree();

    void MainMenu_ProjectAddNewClick();
    void MainMenu_ProjectAddExistFilesClick(); // into the selected group, or by their extensions
    void MainMenu_ProjectRemoveClick();
    void PopupMenu_Project_RemoveClick(); // the selected file; the Delete key does the same
    void PopupMenu_SetMainFileClick();
    void TreeView_ProjectDblClick();
    void TreeView_ProjectMouseDown(const QPoint &place); // the right button

private:
    void DrawProjectTree(const QString &root, const std::vector<const TDataList *> &groups);
    void MarkMainFile();
    QTreeWidgetItem *SelectedNode() const;
    QString SelectedEntry() const;          // as the project lists the file; "" when no file is selected
    QString SelectedGroup() const;          // its title; "" when no group is selected
    void SelectEntry(const QString &entry); // nothing happens when it is not shown

    void AddExistingFiles(const QStringList &paths, bool asOtherFiles);
    void RemoveEntry(const QString &entry);
    bool CanBeMainFile(const QString &entry) const;

    TForm_MainWindow &m_Window;
};
