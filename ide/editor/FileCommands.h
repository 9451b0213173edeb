#pragma once

#include "ide/project/ProjectManager.h"

#include <QList>
#include <QPointer>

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

    // ---- the pages: EditorPages.cpp
    TEditor *GetEditor(int page = -1) const; // -1: the active page; null when there is none
    QList<TEditor *> Editors() const;        // in tab order
    // The page that shows the file, or null. A relative name lies in the project folder, or is that of a page
    // without a file.
    TEditor *FindEditor(const QString &file) const;

    // The one way to a page of a file: the page that shows it becomes the active one, else a new page is
    // made. Null when it cannot be opened, which was told then.
    TEditor *OpenFileInPage(const QString &name);
    bool OpenFileAtLine(const QString &file, int line);        // line -1 leaves the caret
    TEditor *NewPage(bool inProject, const QString &fileName); // nothing loaded, never saved
    QString GetNewUnitName() const; // the first free n of "Unit<n>": no page, project entry or file has it

    // After a page got its file name, or its project: caption, highlighter, debugger, completion, bookmarks.
    void RegisterEditor(TEditor *editor);
    void SetEditorHighlighter(TEditor *editor); // by the file's name, in the user's own colours if wanted
    bool CloseEditor(int page) { return CloseEditor(GetEditor(page)); }
    bool CloseEditor(TEditor *editor);                 // without a question; false when there is no such page
    bool IsListedInProject(const QString &path) const; // of a full path
    void SetEditorInProject(const QString &file, bool inProject);
    void ReloadProjectFileEditor(); // the page that shows the project file itself, if there is one
    bool IsAnyPageModified() const;
    bool CheckEditorsInProjectModified() const; // any page of a project file

    // ---- saving: SavePages.cpp. False: the page is as it was, still modified, and must stay open.
    [[nodiscard]] bool SaveFileA(TEditor *editor);             // asks for a name when the page has none
    [[nodiscard]] bool SaveEditorPage(TEditor *editor);        // the Save command for one page
    [[nodiscard]] bool SaveEditorBeforeBuild(TEditor *editor); // false stops the build
    // Closes every page; with save, the modified ones are saved first. False: a page could not be saved, and
    // all pages are still open.
    [[nodiscard]] bool SaveAndCloseAllEditors(bool save);
    int AskSaveBeforeClose(); // mrYes: save, mrNo: drop the changes, else: do not close

    // ---- recent lists: RecentLists.cpp
    void RememberRecentFile(const QString &path);
    void RememberRecentProject(const QString &path);
    void BuildRecentFileMenu();
    void BuildRecentProjectMenu();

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
    void BindTabs();
    void ShowWindowMenu(); // the open pages
    void AttachEditor(TEditor *editor);
    bool CloseWithQuestion(TEditor *editor);

    QString AskFileName(TEditor *editor);
    bool WritePage(TEditor *editor, const QString &path);
    bool WriteOwnFile(TEditor *editor);
    bool SaveUnderNewName(TEditor *editor);
    bool SavePaused(bool changesProgram, const std::function<bool()> &save);

    void CreateProject(bool library);
    void OpenProject(const QString &path);
    bool ConvertOld(const QString &path);

    QsciPrinter &Printer(); // keeps the page setup

    TForm_MainWindow &m_Window;
    std::unique_ptr<QsciPrinter> m_pPrinter;
};
