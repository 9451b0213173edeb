#pragma once

#include <QString>

#include <functional>
#include <memory>

class QsciPrinter;
class TEditor;
class TForm_MainWindow;

// The commands of the File menu for single files, of the page tabs and of the Window menu.
class TFileCommands {
public:
    explicit TFileCommands(TForm_MainWindow &window);
    ~TFileCommands();
    void BindCommands();

    // ---- Saving: SavePages.cpp
    // These functions return false if a page has not been saved, either because of an error that the user has
    // seen, or because he has cancelled. The page must then stay open.
    [[nodiscard]] bool SaveFileA(TEditor *editor); // asks for a file name if the page has never been saved
    // Like SaveFileA(). If the page is a modified source file of the running program, also pauses the
    // program, and asks the user afterwards whether to rebuild it.
    [[nodiscard]] bool SaveEditorPage(TEditor *editor);
    [[nodiscard]] bool SaveEditorBeforeBuild(TEditor *editor); // does nothing if there are no unsaved edits
    // Saves all modified pages, even if one of them fails. If a file has been deleted, asks whether to create
    // it again. The answer No is not treated as a failure.
    [[nodiscard]] bool SaveAllPages();
    // Closes all pages. If "save" is true, saves the modified pages first. If any page cannot be saved,
    // returns false and closes no page.
    [[nodiscard]] bool SaveAndCloseAllEditors(bool save);
    int AskSaveBeforeClose(); // returns mrYes (save), mrNo (discard the edits) or mrCancel (do not close)

    void RememberRecentFile(const QString &path);
    void BuildRecentFileMenu();

    // Called if the user has saved source files of the running program, and now wants to rebuild the program.
    std::function<void()> OnRebuildWanted;

    void MainMenu_FileNewFileClick();
    void MainMenu_FileOpenFileClick();
    void MainMenu_FileSaveClick();
    void MainMenu_FileSaveAsClick();
    void MainMenu_FileSaveAllClick();
    void MainMenu_FileCloseClick();
    void PopupMenu_PageControl_Edit_CloseAllClick(); // closes all pages, but not the project
    void MainMenu_FilePageSetupClick();
    void MainMenu_FilePrintClick();
    void MainMenu_FileExitClick();

    void PageControl_EditChange();

private:
    void BindTabs();
    void FillWindowMenu(); // lists the open pages
    bool CloseWithQuestion(TEditor *editor);

    QString AskFileName(TEditor *editor);
    bool WritePage(TEditor *editor, const QString &chosen);
    bool WriteOwnFile(TEditor *editor);
    bool SaveUnderNewName(TEditor *editor);
    bool SavePaused(bool changesProgram, const std::function<bool()> &save);

    QsciPrinter &Printer(); // remembers the page setup that the user has chosen

    TForm_MainWindow &m_Window;
    std::unique_ptr<QsciPrinter> m_pPrinter;
};
