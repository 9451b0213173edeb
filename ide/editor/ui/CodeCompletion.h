#pragma once

class TEditor;
class TForm_MainWindow;

// The lists of words that the pages offer while somebody types.
class TCodeCompletion {
public:
    explicit TCodeCompletion(TForm_MainWindow &window) : m_Window(window) {}

    void LoadCodeCompletionKeyWords(); // of the project's chip
    // To a page as it is now, and to all. Nothing happens while it is switched off.
    void AttachCodeCompletion(TEditor &editor);
    void AttachCodeCompletion();
    void DetachCodeCompletion();

private:
    TForm_MainWindow &m_Window;
};
