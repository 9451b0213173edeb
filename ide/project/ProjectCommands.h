#pragma once

class TForm_MainWindow;

// The road of a project: create, open, store, close.
class TProjectCommands {
public:
    explicit TProjectCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

private:
    TForm_MainWindow &m_Window;
};
