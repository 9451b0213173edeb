#pragma once

#include <QDeadlineTimer>

class TEditor;
class TForm_MainWindow;

// The commands of the Edit menu, except for the searches (see TSearchCommands). Also reloads open files that
// another program has changed.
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

    // Selects the syntax colours for assembler and C files: either the standard colours or the user's own.
    // Does nothing if the page shows another type of file.
    void SetEditorHighlighter(TEditor *editor);

    // ---- Reloading files: ReloadFiles.cpp
    // Asks the user whether to reload open files that another program has changed. The same timer also calls
    // TProjectCommands::Timer_ReloadFileTimer(), which does the same for the project file.
    void Timer_ReloadFileTimer();
    // After this many milliseconds, Timer_ReloadFileTimer() stops checking files, so that a slow disk does
    // not block the IDE. Its next call continues with the remaining files.
    int CheckLimitMs = 20;

private:
    TEditor *TakeNextFileChange();

    TForm_MainWindow &m_Window;
    // Counts the checked pages. Modulo the number of pages, it is the index of the page to check next.
    unsigned m_nCheckedPages = 0;
    // The number of questions about changed files that opened in quick succession, each soon after the answer
    // to the previous one.
    int m_nQuestionsInARow = 0;
    QDeadlineTimer m_AnsweredRecently;
};
