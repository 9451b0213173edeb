#pragma once

class TForm_MainWindow;

// Editor pages: the File and Edit menus, search, bookmarks, navigation.
class TEditorCommands {
public:
    explicit TEditorCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

private:
    TForm_MainWindow &m_Window;
};
