#pragma once

class TEditor;
class TForm_MainWindow;

// Loads the word lists for code completion, and connects them to the editor pages.
class TCodeCompletion {
public:
    explicit TCodeCompletion(TForm_MainWindow &window) : m_Window(window) {}

    void LoadCodeCompletionKeyWords(); // call this after the project's chip has changed
    // Connects a page to the word list for its file type. Call this again after the file name of the page has
    // changed. Does nothing if the user has switched code completion off.
    void AttachCodeCompletion(TEditor &editor);
    // These functions switch code completion on or off for all open pages.
    void AttachCodeCompletion();
    void DetachCodeCompletion();

private:
    TForm_MainWindow &m_Window;
};
