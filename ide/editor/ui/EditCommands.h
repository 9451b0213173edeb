#pragma once

class TEditor;
class TForm_MainWindow;

// Work in the pages: the Edit menu, and what other programs do to their files.
class TEditCommands {
public:
    explicit TEditCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void MainMenu_EditUndoClick();
    void MainMenu_EditRedoClick();
    void MainMenu_EditCopyClick();
    void MainMenu_EditCutClick();
    void MainMenu_EditPasteClick();
    void MainMenu_EditDeleteClick();
    void MainMenu_EditSelectAllClick();
    void MainMenu_EditGoToClick();

    void SetEditorHighlighter(TEditor *editor); // by the file's name, in the user's own colours if wanted

    void Timer_ReloadFileTimer(); // ReloadFiles.cpp
    int LongestLookMs = 20;       // of the timer, at the files of pages

private:
    TEditor *TakeNextFileChange();

    TForm_MainWindow &m_Window;
    unsigned m_nLookedAt = 0; // pages, by the timer
};
