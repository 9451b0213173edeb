#pragma once

class TForm_MainWindow;

// Editor pages and the File menu: open, save, close, recent lists, navigation to a line.
class TFileCommands {
public:
    explicit TFileCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

private:
    TForm_MainWindow &m_Window;
};
