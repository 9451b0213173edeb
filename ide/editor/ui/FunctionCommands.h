#pragma once

#include "ide/editor/FunctionObject.h"

class TEditor;
class TForm_MainWindow;

// The list of the project's functions.
class TFunctionCommands {
public:
    explicit TFunctionCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void RefreshFunctionList();                   // reads all C sources of the project
    void RefreshFunctionsOf(const TEditor &page); // whose file has its text: the others are not read for it
    void ListBox_FunctionListDblClick();

private:
    void ShowFunctions();
    bool MoveToCurrentLines(); // returns true if a line number has changed

    TForm_MainWindow &m_Window;
    TFunctionObject m_FunctionObject; // line n of ListBox_FunctionList is item n
    int m_ListedAt = 0;               // the TLineHistory::Revision() to which the line numbers belong
};
