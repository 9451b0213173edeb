#pragma once

#include <QTranslator>

#include <memory>

class QSplashScreen;
class TForm_MainWindow;

// The project on the command line, which is opened when the IDE starts: an absolute path, or "".
inline QString g_asCmdLine;

// The start and the end of the IDE, its language and brand, and the View and Help menus.
class TShellCommands {
public:
    explicit TShellCommands(TForm_MainWindow &window);
    ~TShellCommands();
    void BindCommands();

    void ApplyLanguage(unsigned language);
    // Shows the icon of the brand, and hides menu items and pages that the brand does not support.
    void ApplyUiSettings();
    void FormCreate();
    void FormShow();
    void FormDestroy();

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
    void OpenFirstProject(); // the project on the command line, or the one from the settings

    TForm_MainWindow &m_Window;
    std::unique_ptr<QSplashScreen> m_Splash;
    QTranslator m_QtTexts;    // Qt's own texts, such as those of standard buttons and file dialogs
    bool m_bFirstTime = true; // true until the window is shown for the first time
};
