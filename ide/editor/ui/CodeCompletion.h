#pragma once

class TEditor;
class TForm_MainWindow;

// Loads the word lists for code completion, and connects them to the editor pages.
class TCodeCompletion {
public:
    explicit TCodeCompletion(TForm_MainWindow &window) : m_Window(window) {}

    void LoadCodeCompletionKeyWords(); // loads the words for the project's chip
    // Connects a page to the word list for its file type. Call this again after its file name has changed.
    // Does nothing if the user has switched code completion off.
    void AttachCodeCompletion(TEditor &editor);
    void AttachCodeCompletion(); // connects all pages
    void DetachCodeCompletion(); // disconnects all pages

private:
    TForm_MainWindow &m_Window;
};
