#pragma once

#include "ide/editor/FunctionObject.h"

#include <QHash>

class TEditor;
class TForm_MainWindow;

// Shows the list of the project's functions.
class TFunctionCommands {
public:
    explicit TFunctionCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void RefreshFunctionList(); // reads all C sources of the project
    // Updates the functions of one page after it has been saved or reloaded. Does not read the other sources,
    // because their disk may be slow.
    void RefreshFunctionsOf(const TEditor &page);
    void ListBox_FunctionListDblClick();

private:
    void ShowFunctions();

    TForm_MainWindow &m_Window;
    TFunctionObject m_FunctionObject; // row n of ListBox_FunctionList shows item n
    int m_ListedAt = 0;               // the TLineHistory::Revision() when all sources were read
    QHash<QString, int> m_Revisions;  // the same for each file that has been read again since then
};
