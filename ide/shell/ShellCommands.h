#pragma once

#include "ide/chip/CompilerOptions.h"
#include "ide/chip/UiProcess.h"
#include "ide/shell/AutoSave.h"
#include "ide/shell/DockLayout.h"
#include "ide/shell/IdeSettings.h"

#include <QTranslator>

#include <memory>

class QAction;
class QHeaderView;
class QSplashScreen;
class QTabWidget;
class TForm_MainWindow;
class TMessageForm;

// The command line without surrounding quotes: a project to open at start.
inline QString g_asCmdLine;

// The window itself: its settings, language, brand and layout, the View menu, the state of all menus, and the
// messages and questions of all commands.
class TShellCommands {
public:
    explicit TShellCommands(TForm_MainWindow &window);
    ~TShellCommands();
    void BindCommands();

    TUiProcess m_UiProcess;
    TCompilerOptions m_CompilerOptions;
    TAutoSave m_AutoSave;
    TIdeSettings m_Settings;

    void LoadIDESettingFile();
    // The operations that change a setting call it. A failure is told in the output list.
    bool SaveIDESettingFile();
    void ApplyLanguage(unsigned language);
    void ApplyUiSettings(); // what the brand's definition says of titles, pictures and menus
    void FormCreate();
    void FormShow();
    void FormDestroy();

    void ReportUnwritten(const QString &path); // a file of settings: a line in the output list, no question

    // The items of the main menu that are commands: those whose shortcuts can be chosen.
    QList<QAction *> CommandItems() const;

    void ShowDockedPanel(QDockWidget *panel) { m_DockLayout->ShowDockedPanel(panel); }
    void ShowPage(QDockWidget *panel, QTabWidget *pages, QWidget *page);

    // ---- messages in the user's language, by their entries of GetLangMessage: Messages.cpp
    void ShowMessageWindow(int message);
    void ShowMessageWindow(const QString &message);
    void ShowFileNotFoundMessage(const QString &file);
    void ShowCannotWriteMessage(const QString &file);
    int AskYesNo(int message);
    int AskYesNo(const QString &message);
    int Ask(TMessageForm &form, const QString &caption, const QString &question); // any other question window
    int AskOverwriteFile(const QString &path); // mrYes also when there is no such file

    // ---- what is open decides what can be chosen: MenuState.cpp
    void UpdateMenuState();    // all of it; after each change of pages, project, library or simulator mode
    void UpdateCommandItems(); // caret place and Undo, Redo, Copy, Cut, Paste of the active page

    void MainMenu_ToolsLanguageEnglishClick() { SwitchLanguage(0); }
    void MainMenu_ToolsLanguageSimplifiedChineseClick() { SwitchLanguage(1); }
    void MainMenu_ToolsLanguageTraditionalChineseClick() { SwitchLanguage(2); }
    void MainMenu_ViewProjectManagerClick();
    void MainMenu_ViewFunctionViewerClick();
    void MainMenu_ViewMemoryWindowClick();
    void MainMenu_ViewRegistersViewerClick();
    void MainMenu_ViewWatchClick();
    void MainMenu_ViewICEStatusStackClick();
    void MainMenu_ViewProgramMemoryClick();
    void MainMenu_ViewCVariablesClick();
    void MainMenu_ViewASMFPlane1Click();
    void MainMenu_ViewASMFPlane2Click();
    void MainMenu_ViewASMRPlaneClick();
    void MainMenu_ViewOutputClick();
    void MainMenu_ViewFindandSearchResultClick();
    void MainMenu_ViewToolBarFileClick();
    void MainMenu_ViewToolBarEditClick();
    void MainMenu_ViewToolBarBuildClick();
    void MainMenu_ViewToolBarDebugClick();
    void MainMenu_HelpHelpClick();
    void MainMenu_Help_C_umClick();
    void MainMenu_Help_ASM_umClick();
    void MainMenu_HelpAboutClick();

private:
    void SwitchLanguage(unsigned language);
    void OpenManual(const char *english, const char *chinese);
    void SetHighlighterColors();
    void FirstShow();
    QHeaderView *ViewHeader(std::size_t view) const; // of the settings' column views
    void OpenFirstProject();                         // of the command line, or that of the last time

    TForm_MainWindow &m_Window;
    std::unique_ptr<TDockLayout> m_DockLayout;
    std::unique_ptr<QSplashScreen> m_Splash;
    QTranslator m_QtTexts;    // of standard buttons, file dialogs and the menus of text fields
    bool m_bFirstTime = true; // until the window was shown once
};
