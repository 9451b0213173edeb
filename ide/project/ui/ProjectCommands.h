#pragma once

#include "ide/project/FileChangeDetector.h"

#include <functional>

class TForm_MainWindow;
class TProjectManager;
struct TLoadedProject;

// The road of a project: create, open, store, close. Commands that change or close it end a run first.
class TProjectCommands {
public:
    explicit TProjectCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // ---- open and create: NewOrOpenProject.cpp. True: the project is open; else what went wrong was told.
    // The project that was open before is saved or dropped as the user says, and stays open when he cancels
    // or when something cannot be saved. With open, the path of the project file counts, else the other three
    // and the wizard's m_NewProject.
    bool NewOrOpenProject(bool open, const QString &path, const QString &chip, const QString &name,
                          const QString &location);
    bool NewOrOpenLibraryProject(const QString &chip, const QString &name, const QString &location);
    bool OpenDroppedProject(const QStringList &files); // the first project among them that opens

    // ---- store: StoreProject.cpp
    // The state of the work goes into the project and, when anything is new, into its file. The pages are
    // not saved. False: the file could not be written, which was told, or the user keeps what others wrote. A
    // file that is gone may stay so, except for a build.
    [[nodiscard]] bool SaveProject(bool isForBuild = false);

    // ---- the project file has been changed outside: ReloadProject.cpp
    void Timer_ReloadFileTimer();
    // Asks whether to read it again; without isAskedAgain, once for each version.
    void OfferChangedProject(bool isAskedAgain = true);

    // ---- close: CloseProject.cpp
    bool IsProjectOrPageModified() const;
    [[nodiscard]] bool SaveAndCloseProject(); // pages and project; false: everything is still open
    void CloseProjectWithoutSave();           // pages and project; only the LCD view may ask and save
    bool FormCloseQuery();                    // asks, saves and closes; false: the program goes on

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
    bool OpenPages(); // false: a file could not be shown, which was told
    void StoreWorkState();
    TProjectManager ProjectToStore() const;
    QByteArray ProjectContent() const;
    bool ReloadProject();
    bool SaveProjectBeforeClose();
    bool SaveAndClose();
    bool CloseAsAnswered(int answer); // mrYes: with saving, mrNo: without

    TForm_MainWindow &m_Window;
    QByteArray m_StoredProject; // the project as its file has it
    TFileChangeDetector m_ProjectFile;
};
