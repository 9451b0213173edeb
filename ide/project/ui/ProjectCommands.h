#pragma once

#include "ide/project/FileChangeDetector.h"

#include <functional>

class TForm_MainWindow;
class TProjectManager;
struct TLoadedProject;

// The commands that create, open, save, reload and close projects. If a program is running, the menu commands
// that change or close the project stop it first.
class TProjectCommands {
public:
    explicit TProjectCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // ---- create and open: NewOrOpenProject.cpp
    // These functions return true if the project has been opened. If it could not be created or opened, a
    // message has been shown. The user first decides whether to save the previous project. That project stays
    // open if he cancels, or if an editor page cannot be saved.

    // If "open" is true, opens the project file "path". Otherwise creates a project from the other three
    // parameters and from the wizard's m_NewProject.
    bool NewOrOpenProject(bool open, const QString &path, const QString &chip, const QString &name,
                          const QString &location);
    bool NewOrOpenLibraryProject(const QString &chip, const QString &name, const QString &location);
    bool OpenDroppedProject(const QStringList &files); // expects ".prj" files, and opens the first valid one

    // ---- save: StoreProject.cpp
    // Implements TOpenProject::SaveProject() and SaveBeforeBuild(), which explain the return value. Only
    // writes the project file if something has changed. Does not save the editor pages.
    [[nodiscard]] bool SaveProject(bool isForBuild = false);

    // ---- reload: ReloadProject.cpp
    void Timer_ReloadFileTimer();
    // If another program has changed the project file, asks the user whether to reload it. With isAskedAgain,
    // he is also asked about a version that he has already refused.
    void AskToReloadProject(bool isAskedAgain = true);

    // ---- close: CloseProject.cpp
    bool IsProjectOrPageModified() const;
    // These two functions also close all editor pages. SaveAndCloseProject() returns false if the project and
    // its pages are still open.
    [[nodiscard]] bool SaveAndCloseProject();
    void CloseProjectWithoutSave(); // the LCD editor may still ask whether to save its panel
    // Asks the user whether to exit and whether to save his work, then closes everything. Returns false if
    // the IDE must stay open, because the user has cancelled or something could not be saved.
    bool FormCloseQuery();
    // Asks the user whether to exit, unless he has already confirmed it. If he agrees, the next
    // FormCloseQuery() does not ask him again.
    bool ConfirmExit();
    // For HandleExitRequests(): asks whether to save, but not whether to exit, and may already close the
    // window. Returns false if the IDE cannot end now.
    bool ExitOnRequest();

    void RememberRecentProject(const QString &path);
    void BuildRecentProjectMenu();

    void MainMenu_FileNewLibraryClick();
    void MainMenu_FileNewProjectClick();
    void MainMenu_FileOpenProjectClick();
    void MainMenu_FileSaveProjectClick();
    void MainMenu_FileSaveProjectAsClick();
    void MainMenu_FileCloseAllClick();

private:
    void AskForNewProject(bool isLibrary);
    void OpenProject(const QString &path);
    bool ConvertOld(const QString &path);
    bool CreateProject(const QString &chip, const QString &name, const QString &location, bool isLibrary);
    bool ReplaceProject(const std::function<TLoadedProject()> &open);
    void ShowProject(TLoadedProject opened);
    void ShowChip();
    void LoadKeyWords();
    bool OpenPages();      // returns false if a file could not be opened; a message has been shown
    void StoreWorkState(); // copies breakpoints, open pages and so on into the project, but does not save it
    TProjectManager ProjectToStore() const;
    QByteArray ProjectContent() const;
    bool ReloadProject();
    bool SaveProjectBeforeClose();
    bool SaveAndClose();
    // Closes the project after the user has been asked whether to save it. mrYes: saves and closes, mrNo:
    // closes without saving, mrCancel: does nothing and returns false.
    bool CloseAsAnswered(int answer);

    TForm_MainWindow &m_Window;
    // The result of ProjectContent() when the project was last loaded or saved. There is nothing to save as
    // long as ProjectContent() returns the same content. If this field is empty, the project file must be
    // written in any case.
    QByteArray m_StoredProject;
    TFileChangeDetector m_ProjectFile;
    bool m_IsExitConfirmed = false;
    bool m_IsExitRequested = false; // by ExitOnRequest(), if there are unsaved edits
};
