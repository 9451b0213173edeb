#pragma once

class TForm_MainWindow;

// The lists of words that the pages offer while somebody types.
class TCodeCompletion {
public:
    explicit TCodeCompletion(TForm_MainWindow &window) : m_Window(window) {}

    void LoadCodeCompletionKeyWords(); // of the project's chip
    void AttachCodeCompletion(); // to the pages as they are now; nothing happens while it is switched off
    void DetachCodeCompletion();

private:
    TForm_MainWindow &m_Window;
};
