#pragma once

#include "ide/project/ProjectManager.h"

class TForm_MainWindow;

// The project tree and the Project menu.
class TProjectTreeCommands {
public:
    explicit TProjectTreeCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void ShowProjectTree(); // of the open project; follows each change of its files from then on
    void ClearProjectTree();

private:
    void DrawProjectTree(const QString &root, const std::vector<const TDataList *> &groups);

    TForm_MainWindow &m_Window;
};
