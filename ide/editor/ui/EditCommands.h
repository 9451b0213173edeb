#pragma once

class TEditor;
class TForm_MainWindow;

// The commands of the Edit menu, except for the searches (see TSearchCommands). Also reloads the files of
// pages that other programs have changed.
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

    // Selects the standard syntax colours for the type of the file, or the user's own colours.
    void SetEditorHighlighter(TEditor *editor);

    // ---- Reloading files: ReloadFiles.cpp
    // Asks the user whether to reload the files of pages that another program has changed. The same timer
    // also calls TProjectCommands::Timer_ReloadFileTimer(), which does this for the project file.
    void Timer_ReloadFileTimer();
    // After this time in milliseconds, the handler leaves the remaining files to its next call.
    int CheckLimitMs = 20;

private:
    TEditor *TakeNextFileChange();

    TForm_MainWindow &m_Window;
    unsigned m_nCheckedPages = 0; // how many pages the timer has checked so far
};
