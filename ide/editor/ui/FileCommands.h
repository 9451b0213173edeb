#pragma once

#include <QString>

#include <functional>
#include <memory>

class QsciPrinter;
class TEditor;
class TForm_MainWindow;

// Editor pages and the File menu: open, save, close, recent lists, navigation to a line.
class TFileCommands {
public:
    explicit TFileCommands(TForm_MainWindow &window);
    ~TFileCommands();
    void BindCommands();

    // ---- saving: SavePages.cpp. False: the page is as it was, still modified, and must stay open.
    [[nodiscard]] bool SaveFileA(TEditor *editor);             // asks for a name when the page has none
    [[nodiscard]] bool SaveEditorPage(TEditor *editor);        // the Save command for one page
    [[nodiscard]] bool SaveEditorBeforeBuild(TEditor *editor); // false stops the build
    [[nodiscard]] bool SaveAllPages();                         // false: a page could not be saved
    // Closes every page; with save, the modified ones are saved first. False: a page could not be saved, and
    // all pages are still open.
    [[nodiscard]] bool SaveAndCloseAllEditors(bool save);
    int AskSaveBeforeClose(); // mrYes: save, mrNo: drop the changes, else: do not close

    void RememberRecentFile(const QString &path);
    void BuildRecentFileMenu();

    std::function<void()> OnRebuildWanted; // after a running program was paused and its sources saved

    void MainMenu_FileNewFileClick();
    void MainMenu_FileOpenFileClick();
    void MainMenu_FileSaveClick();
    void MainMenu_FileSaveAsClick();
    void MainMenu_FileSaveAllClick();
    void MainMenu_FileCloseClick();
    void PopupMenu_PageControl_Edit_CloseAllClick(); // the pages only, the project stays open
    void MainMenu_FilePageSetupClick();
    void MainMenu_FilePrintClick();
    void MainMenu_FileExitClick();

    void PageControl_EditChange();

private:
    void BindTabs();
    void ShowWindowMenu(); // the open pages
    bool CloseWithQuestion(TEditor *editor);

    QString AskFileName(TEditor *editor);
    bool WritePage(TEditor *editor, const QString &chosen);
    bool WriteOwnFile(TEditor *editor);
    bool SaveUnderNewName(TEditor *editor);
    bool SavePaused(bool changesProgram, const std::function<bool()> &save);

    QsciPrinter &Printer(); // keeps the page setup

    TForm_MainWindow &m_Window;
    std::unique_ptr<QsciPrinter> m_pPrinter;
};
