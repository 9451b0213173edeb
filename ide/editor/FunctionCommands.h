#pragma once

#include "ide/editor/FunctionObject.h"

class TForm_MainWindow;

// The list of the project's functions.
class TFunctionCommands {
public:
    explicit TFunctionCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void RefreshFunctionList(); // when the project's C sources have changed
    void ListBox_FunctionListDblClick();

private:
    TForm_MainWindow &m_Window;
    TFunctionObject m_FunctionObject; // line n of ListBox_FunctionList is item n
};
