#pragma once

#include <QList>
#include <QString>

class QListWidgetItem;
class TEditor;
class TForm_MainWindow;

// Editor pages and the File menu: open, save, close, recent lists, navigation to a line.
class TFileCommands {
public:
    explicit TFileCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // ---- the pages: EditorPages.cpp
    TEditor *GetEditor(int page = -1) const;        // -1: the active page; null when there is none
    QList<TEditor *> Editors() const;               // in tab order
    TEditor *FindEditor(const QString &file) const; // the page that shows the file, or null

    // The one way to a page of a file: the page that shows it becomes the active one, else a new page is
    // made. A relative name lies in the project folder. Null when it cannot be opened, which was told then.
    TEditor *OpenFileInPage(const QString &name);
    bool OpenFileAtLine(const QString &file, int line);        // line -1 leaves the caret
    TEditor *NewPage(bool inProject, const QString &fileName); // nothing loaded, never saved
    QString GetNewUnitName() const; // the first free n of "Unit<n>": no page, project entry or file has it

    void AttachEditor(TEditor *editor);   // to menus, status bar and highlighter; gives it the focus
    void RegisterEditor(TEditor *editor); // after its file name is set: debugger, completion, bookmarks
    bool CloseEditor(int page);           // without a question; false when there is no such page
    bool CloseEditor(TEditor *editor);
    void ShowCaption(TEditor *editor); // the bare name in the project folder, else the full path
    void SetEditorInProject(const QString &file, bool inProject);
    void ReloadProjectFileEditor(); // the page that shows the project file itself, if there is one
    bool IsAnyPageModified() const;

    // ---- saving: SavePages.cpp. False: the page is as it was, still modified, and must stay open.
    [[nodiscard]] bool SaveFileA(TEditor *editor);             // asks for a name when the page has none
    [[nodiscard]] bool SaveEditorPage(TEditor *editor);        // the Save command for one page
    [[nodiscard]] bool SaveEditorBeforeBuild(TEditor *editor); // false stops the build
    // Closes every page; with save, the modified ones are saved first. False: a page could not be saved, and
    // all pages are still open.
    [[nodiscard]] bool SaveAndCloseAllEditors(bool save);
    int AskSaveBeforeClose();                  // mrYes: save, mrNo: drop the changes, else: do not close
    int AskOverwriteFile(const QString &path); // mrYes also when there is no such file

    // ---- messages in the user's language, by their entries of GetLangMessage
    void ShowMessageWindow(int caption, int message);
    void ShowMessageWindow(const QString &message);
    void ShowFileNotFoundMessage();
    int AskYesNo(int message);
    int AskYesNo(const QString &message);

    // ---- recent lists: RecentLists.cpp
    void RememberRecentFile(const QString &path);
    void RememberRecentProject(const QString &path);
    void BuildRecentFileMenu();
    void BuildRecentProjectMenu();

    // Sets every menu item and tool button to what is open now: MenuState.cpp. Call it after each change of
    // pages, project, library or simulator mode.
    void UpdateMenuState();

    void MainMenu_FileNewFileClick();
    void MainMenu_FileNewLibraryClick();
    void MainMenu_FileNewProjectClick();
    void MainMenu_FileOpenFileClick();
    void MainMenu_FileOpenProjectClick();
    void MainMenu_FileSaveClick();
    void MainMenu_FileSaveAsClick();
    void MainMenu_FileSaveProjectClick();
    void MainMenu_FileSaveProjectAsClick();
    void MainMenu_FileSaveAllClick();
    void MainMenu_FileCloseClick();
    void MainMenu_FileCloseAllClick();
    void PopupMenu_PageControl_Edit_CloseAllClick(); // the pages only, the project stays open
    void MainMenu_FilePageSetupClick();
    void MainMenu_FilePrintClick();
    void MainMenu_FileExitClick();

    void PageControl_EditChange();
    void ListBox_FunctionListDblClick();
    void ListBox_SearchResultDblClick();
    void ListBox_OutputDblClick();

private:
    void UpdateCommandItems(); // caret place and Undo, Redo, Copy, Cut, Paste of the active page

    TForm_MainWindow &m_Window;
};
