#pragma once

class TForm_MainWindow;

// Projects: create, open, save, close; the project tree and the Project menu.
class TProjectCommands {
public:
    explicit TProjectCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

private:
    TForm_MainWindow &m_Window;
};
