#pragma once

class TForm_MainWindow;

// The project tree and the Project menu.
class TProjectTreeCommands {
public:
    explicit TProjectTreeCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

private:
    TForm_MainWindow &m_Window;
};
