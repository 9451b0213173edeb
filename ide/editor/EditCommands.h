#pragma once

class TForm_MainWindow;

// Work in the pages: the Edit menu, search, bookmarks, completion, reloading.
class TEditCommands {
public:
    explicit TEditCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

private:
    TForm_MainWindow &m_Window;
};
