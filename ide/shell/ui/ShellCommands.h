#pragma once

#include <QTranslator>

#include <memory>

class QSplashScreen;
class TForm_MainWindow;

// The command line without surrounding quotes: a project to open at start.
inline QString g_asCmdLine;

// The window itself: its start and end, language and brand, the View and Help menus.
class TShellCommands {
public:
    explicit TShellCommands(TForm_MainWindow &window);
    ~TShellCommands();
    void BindCommands();

    void ApplyLanguage(unsigned language);
    void ApplyUiSettings(); // what the brand's definition says of titles, pictures and menus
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
    void OpenFirstProject(); // of the command line, or that of the last time

    TForm_MainWindow &m_Window;
    std::unique_ptr<QSplashScreen> m_Splash;
    QTranslator m_QtTexts;    // of standard buttons, file dialogs and the menus of text fields
    bool m_bFirstTime = true; // until the window was shown once
};
