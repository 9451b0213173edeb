#pragma once

#include "ide/project/ProjectManager.h"

class QPoint;
class QTreeWidgetItem;
class TForm_MainWindow;

// The commands of the project tree and the Project menu.
class TProjectTreeCommands {
public:
    explicit TProjectTreeCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // ---- the tree: ProjectTree.cpp
    void ShowProjectTree(); // shows the open project, and updates the tree whenever its list of files changes
    void PaintProjectTree(); // sets icons and text colours that fit the desktop's colour scheme
    void ClearProjectTree();

    void MainMenu_ProjectAddNewClick();
    void MainMenu_ProjectAddExistFilesClick();
    void MainMenu_ProjectRemoveClick();
    void PopupMenu_Project_RemoveClick(); // also called by the Delete key
    void PopupMenu_SetMainFileClick();
    void TreeView_ProjectDblClick();
    void TreeView_ProjectMouseDown(const QPoint &position); // shows the popup menu

private:
    void DrawProjectTree(const QString &root, const std::vector<const TDataList *> &groups);
    void MarkMainFile(); // shows the main file in bold
    QTreeWidgetItem *SelectedNode() const;
    QString SelectedEntry() const; // returns the selected file as the project lists it, or ""
    QString SelectedGroup() const; // returns the title of the selected group, or ""
    void SelectEntry(const QString &entry);

    // Adds the files to the group "Other Files" if asOtherFiles is true, else to the groups for their types.
    void AddExistingFiles(const QStringList &paths, bool asOtherFiles);

    void RemoveEntry(const QString &entry);
    bool CanBeMainFile(const QString &entry) const;

    TForm_MainWindow &m_Window;
};
