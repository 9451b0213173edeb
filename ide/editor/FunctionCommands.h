#pragma once

#include "ide/editor/FunctionObject.h"

#include <QScopeGuard>

class TForm_MainWindow;

// The list of the project's functions.
class TFunctionCommands {
public:
    explicit TFunctionCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void RefreshFunctionList(); // when the project's C sources have changed
    // For a command that changes many of them: the list is read once, when the last of these guards goes.
    [[nodiscard]] QScopeGuard<std::function<void()>> RefreshOnce();
    void ListBox_FunctionListDblClick();

private:
    TForm_MainWindow &m_Window;
    TFunctionObject m_FunctionObject; // line n of ListBox_FunctionList is item n
    int m_Guards = 0;
    bool m_IsOutdated = false; // until the guards have gone
};
