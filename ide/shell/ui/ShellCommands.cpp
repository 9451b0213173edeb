#include "ide/shell/ui/ShellCommands.h"

#include "ide/chip/BinFile.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/ui/DebugCommands.h"
#include "ide/debugger/ui/PanelCommands.h"
#include "ide/editor/ui/EditCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FileCommands.h"
#include "ide/picc/PiccSearch.h"
#include "ide/picc/TemporaryFileSwap.h"
#include "ide/project/ProjectManager.h"
#include "ide/project/ui/NewProjectWindow.h"
#include "ide/project/ui/ProjectCommands.h"
#include "ide/settings/ui/HighlighterColors.h"
#include "ide/settings/ui/OptionsWindow.h"
#include "ide/settings/ui/SettingsCommands.h"
#include "ide/shell/ui/AboutWindow.h"
#include "ide/shell/ui/Banner.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Paths.h"
#include "platform/TraceSink.h"
#include "platform/controls/Fonts.h"
#include "platform/controls/SynCppSyn.h"
#include "platform/controls/SynGeneralSyn.h"

#include <QApplication>
#include <QDesktopServices>
#include <QFileInfo>
#include <QLibraryInfo>
#include <QShortcut>
#include <QSplashScreen>

namespace {

// Does not pass the Show event to QSplashScreen. Newer versions of QSplashScreen handle this event by waiting
// until the window is on the screen. However, the window only appears after the event has been handled, so
// each start would take a second longer.
class TSplashScreen : public QSplashScreen {
public:
    using QSplashScreen::QSplashScreen;

protected:
    bool event(QEvent *event) override {
        return event->type() == QEvent::Show ? QWidget::event(event) : QSplashScreen::event(event);
    }
};

} // namespace

TShellCommands::TShellCommands(TForm_MainWindow &window) : m_Window(window) {}
TShellCommands::~TShellCommands() = default;

void TShellCommands::BindCommands() {
    using T = TShellCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_ToolsLanguageEnglish, this, &T::MainMenu_ToolsLanguageEnglishClick);
    w.Bind(w.MainMenu_ToolsLanguageSimplifiedChinese, this, &T::MainMenu_ToolsLanguageSimplifiedChineseClick);
    w.Bind(w.MainMenu_ToolsLanguageTraditionalChinese, this,
           &T::MainMenu_ToolsLanguageTraditionalChineseClick);
    w.Bind(w.MainMenu_ViewProjectManager, this, &T::MainMenu_ViewProjectManagerClick);
    w.Bind(w.MainMenu_ViewFunctionViewer, this, &T::MainMenu_ViewFunctionViewerClick);
    w.Bind(w.MainMenu_ViewMemoryWindow, this, &T::MainMenu_ViewMemoryWindowClick);
    w.Bind(w.MainMenu_ViewRegistersViewer, this, &T::MainMenu_ViewRegistersViewerClick);
    w.Bind(w.MainMenu_ViewWatch, this, &T::MainMenu_ViewWatchClick);
    w.Bind(w.MainMenu_ViewICEStatusStack, this, &T::MainMenu_ViewICEStatusStackClick);
    w.Bind(w.MainMenu_ViewProgramMemory, this, &T::MainMenu_ViewProgramMemoryClick);
    w.Bind(w.MainMenu_ViewCVariables, this, &T::MainMenu_ViewCVariablesClick);
    w.Bind(w.MainMenu_ViewASMFPlane1, this, &T::MainMenu_ViewASMFPlane1Click);
    w.Bind(w.MainMenu_ViewASMFPlane2, this, &T::MainMenu_ViewASMFPlane2Click);
    w.Bind(w.MainMenu_ViewASMRPlane, this, &T::MainMenu_ViewASMRPlaneClick);
    w.Bind(w.MainMenu_ViewOutput, this, &T::MainMenu_ViewOutputClick);
    w.Bind(w.MainMenu_HelpHelp, this, &T::MainMenu_HelpHelpClick);
    w.Bind(w.MainMenu_Help_C_um, this, &T::MainMenu_Help_C_umClick);
    w.Bind(w.MainMenu_Help_ASM_um, this, &T::MainMenu_Help_ASM_umClick);
    w.Bind(w.MainMenu_HelpAbout, this, &T::MainMenu_HelpAboutClick);
    w.Bind(w.MainMenu_ViewFindandSearchResult, this, &T::MainMenu_ViewFindandSearchResultClick);
    for (QAction *item : {w.MainMenu_ViewToolBarFile, w.PopupMenu_ToolBar_File})
        w.Bind(item, this, &T::MainMenu_ViewToolBarFileClick);
    for (QAction *item : {w.MainMenu_ViewToolBarEdit, w.PopupMenu_ToolBar_Edit})
        w.Bind(item, this, &T::MainMenu_ViewToolBarEditClick);
    for (QAction *item : {w.MainMenu_ViewToolBarBuild, w.PopupMenu_ToolBar_Build})
        w.Bind(item, this, &T::MainMenu_ViewToolBarBuildClick);
    for (QAction *item : {w.MainMenu_ViewToolBarDebug, w.PopupMenu_ToolBar_Debug})
        w.Bind(item, this, &T::MainMenu_ViewToolBarDebugClick);
}

// The constructor of the main window calls this function, so no other form exists yet.
void TShellCommands::FormCreate() {
    const QString brand = ProgramFolder() + "ui.xml";
    if (!m_Window.Brand.LoadUi(brand) && !FindFile(brand).isEmpty())
        m_Window.ShowOutputLine("ui.xml cannot be read. Please check the password in ChipFiles.ini.");
    QCoreApplication::setApplicationName(m_Window.Brand.ApTitle); // also the title of windows without a title
    if (!m_Window.Brand.IsOwnBrand) m_Window.Brand.LoadChipMap(ProgramFolder() + "ChipMapping.xml");
    m_Window.SettingsCommands->m_CompilerOptions.LoadFromFile(SettingsPath("CompilerSetting.ini"));

    m_Window.setWindowTitle(m_Window.Brand.ApTitle + " " +
                            TBinFile::GetFileVersionText(QCoreApplication::applicationFilePath()));
    m_Window.LoadIDESettingFile();
    RestoreSwappedFiles(KnownCompilers(m_Window.Settings.m_ExternalCompilers));
    m_Window.Files->BuildRecentFileMenu();
    m_Window.Projects->BuildRecentProjectMenu();
    m_Window.PlaceWindow();
    ApplyLanguage(g_iLanguage);
    SetHighlighterColors();
    SendTraceString(g_asCmdLine + " ---in FormCreate");

    if (m_Window.Brand.IsOwnBrand) {
        m_Splash = std::make_unique<TSplashScreen>(ProductBanner(m_Window.Brand.ApTitle, {363, 282}),
                                                   Qt::WindowStaysOnTopHint);
        new QShortcut(Qt::Key_Escape, m_Splash.get(), m_Splash.get(), &QWidget::close);
        m_Splash->show();
        m_Splash->repaint(); // paints it immediately, because creating the other forms takes a moment
    }
}

void TShellCommands::SetHighlighterColors() {
    TSynCppSyn &c = *m_Window.SynCppSyn_mainWindow;
    SetStandardColors(*m_Window.SynGeneralSyn_mainWindow);
    SetStandardColors(c);
    c.AsmAttri.SetForeground(clGreen);
    c.AsmAttri.SetStyle(fsBold);
}

void TShellCommands::ApplyLanguage(unsigned language) {
    static const char *const qtTexts[] = {"", "qtbase_zh_CN", "qtbase_zh_TW"};
    m_Window.SetControlTexts(language);
    QCoreApplication::removeTranslator(&m_QtTexts);
    if (language < std::size(qtTexts) &&
        m_QtTexts.load(qtTexts[language], QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        QCoreApplication::installTranslator(&m_QtTexts);
    SetFontsForLanguage(language);
}

void TShellCommands::SwitchLanguage(unsigned language) {
    ApplyLanguage(language);
    g_iLanguage = language;
    for (TEditor *editor : m_Window.Pages.Editors()) {
        editor->SetFontName(g_asEditorFontName);
        editor->Refresh(); // reloads the file in the code page of the new language, unless it is modified
    }
}

void TShellCommands::ApplyUiSettings() {
    TForm_MainWindow &w = m_Window;
    w.MainMenu_ToolsLanguageEnglish->setVisible(m_Window.Brand.SupportEnglish);
    w.MainMenu_ToolsLanguageSimplifiedChinese->setVisible(m_Window.Brand.SupportZhCn);
    w.MainMenu_ToolsLanguageTraditionalChinese->setVisible(m_Window.Brand.SupportZhTw);

    bool c = m_Window.Brand.SupportCProject;
    w.MainMenu_ViewWatch->setVisible(c);
    w.MainMenu_ViewCVariables->setVisible(c);
    SetPageVisible(*w.PageControl_CVAV, w.TabSheet_CVariables, c);
    SetPageVisible(*w.PageControl_WIP, w.TabSheet_Watch, c);
    SetPageVisible(*w.PageControl_PFM, w.TabSheet_Functions, c);
    Form_OptionsWindow->ShowCPage(c);

    QIcon icon(FindFile(ProgramFolder() + m_Window.Brand.Icon));
    if (!icon.isNull()) QApplication::setWindowIcon(icon); // used by all windows without an icon of their own

    Form_AboutWindow->SetBrand(m_Window.Brand);

    if (!m_Window.Brand.IsOwnBrand)
        for (QAction *item :
             {w.MainMenu_ToolsCorvo94ConvertToCorvo95, w.MainMenu_ToolsCorvo95ConvertToCorvo96,
              w.MainMenu_ToolsCorvo67ConvertToCorvo68, w.MainMenu_ToolsCorvo75ConvertToCorvo76,
              w.MainMenu_ToolsCorvo95ConvertToCorvo98, w.Corvo03ConverttoCorvo04, w.MainMenu_HelpHelp,
              w.MainMenu_Help_C_um, w.MainMenu_Help_ASM_um, w.MainMenu_HelpUpdateNewVersionCheck})
            item->setVisible(false);
}

void TShellCommands::FormShow() {
    ApplyUiSettings();
    if (m_bFirstTime) {
        FirstShow();
    } else { // files may have changed while the window was hidden
        m_Window.Timer_ReloadFile->SetEnabled(true);
        m_Window.Edit->Timer_ReloadFileTimer();
    }
    m_Window.UpdateMenuState();
    m_Window.Timer_WebCheck->SetEnabled(false);
}

void TShellCommands::FirstShow() {
    m_bFirstTime = false;
    // SetBrand() is only called the first time, because it resets the chip category that the user has chosen.
    Form_NewProjectWindow->SetBrand(m_Window.Brand);
    m_Window.SettingsCommands->InitOptions();
    if (m_Splash) QTimer::singleShot(500, &m_Window, [this] { m_Splash.reset(); });
    m_Window.RestoreLayout();
    // The window must be shown first, because opening a project can show messages and questions.
    QTimer::singleShot(0, &m_Window,
                       [this] { RunGuarded("TForm_MainWindow::FormPaint", [this] { OpenFirstProject(); }); });
}

void TShellCommands::OpenFirstProject() {
    const QString project = m_Window.Settings.m_asAutoOpenProjectName;
    const bool isNamed = !g_asCmdLine.isEmpty();
    const auto trace = [&](const QString &text, const QString &point) {
        SendTraceString(text + project + "  ---in FormPaint" + point);
    };
    SendTraceString("m_asAutoOpenProjectName =" + project + " g_asCmdLine=" + g_asCmdLine +
                    "  ---in FormPaint 0.0");
    if (isNamed)
        trace(" m_bFirstTime = true ", " 0.1");
    else if (!m_Window.Settings.m_bAutoOpenProject || !QFileInfo::exists(project))
        return trace(" m_bFirstTime = true and m_bAutoOpenProject && "
                     "FileExists(m_asAutoOpenProjectName)== false ",
                     "2");
    if (!m_Window.Projects->NewOrOpenProject(true, project, {}, {}, {})) return;
    m_Window.activateWindow();
    trace(" m_bFirstTime = true and NewOrOpenProject", isNamed ? " 0.2" : "1");
}

// Deletes each object before the objects that it refers to.
void TShellCommands::FormDestroy() {
    m_Window.Debug->CloseDebugger();
    m_Window.Panels->AttachRegisterViews(nullptr);
    m_Window.Current.Chip.reset();
    m_Window.Current.Project.reset();
    m_Window.Panels->DeleteMemoryPanels();
    QTabWidget &pages = *m_Window.PageControl_Edit;
    while (pages.count())
        delete pages.widget(pages.count() - 1);
}

static void FocusFirstControl(const QWidget &page) {
    QWidget *control = page.nextInFocusChain();
    while (!page.isAncestorOf(control) || !(control->focusPolicy() & Qt::TabFocus))
        control = control->nextInFocusChain();
    control->activateWindow(); // necessary because a floating panel is a separate window
    control->setFocus();
}

#define SHOW_PAGE(item, panel, page)                                                                         \
    void TShellCommands::item##Click() {                                                                     \
        m_Window.ShowPage(m_Window.Panel_##panel, m_Window.PageControl_##panel, m_Window.TabSheet_##page,    \
                          true);                                                                             \
        FocusFirstControl(*m_Window.TabSheet_##page);                                                        \
    }
SHOW_PAGE(MainMenu_ViewProjectManager, PFM, Project)
SHOW_PAGE(MainMenu_ViewFunctionViewer, PFM, Functions)
SHOW_PAGE(MainMenu_ViewMemoryWindow, PFM, Memory)
SHOW_PAGE(MainMenu_ViewRegistersViewer, Registers, Registers_F1)
SHOW_PAGE(MainMenu_ViewWatch, WIP, Watch)
SHOW_PAGE(MainMenu_ViewICEStatusStack, WIP, ICEStatusStack)
SHOW_PAGE(MainMenu_ViewProgramMemory, WIP, ProgramMemory)
SHOW_PAGE(MainMenu_ViewCVariables, CVAV, CVariables)
SHOW_PAGE(MainMenu_ViewASMFPlane1, CVAV, ASM_F_Plane1)
SHOW_PAGE(MainMenu_ViewASMFPlane2, CVAV, ASM_F_Plane2)
SHOW_PAGE(MainMenu_ViewASMRPlane, CVAV, ASM_R_Plane)
SHOW_PAGE(MainMenu_ViewOutput, OS, Output)
SHOW_PAGE(MainMenu_ViewFindandSearchResult, OS, SearchResult)
#undef SHOW_PAGE

// Shows or hides a tool bar. Each tool bar has an item in the View menu and another one in the popup menu of
// the tool bars. Both items show whether the tool bar is visible.
static void ToggleToolBar(QToolBar *bar, QAction *popupItem, QAction *menuItem) {
    bar->setVisible(bar->isHidden());
    for (QAction *item : {popupItem, menuItem})
        item->setChecked(!bar->isHidden());
}
void TShellCommands::MainMenu_ViewToolBarFileClick() {
    ToggleToolBar(m_Window.ToolBar_File, m_Window.PopupMenu_ToolBar_File, m_Window.MainMenu_ViewToolBarFile);
}
void TShellCommands::MainMenu_ViewToolBarEditClick() {
    ToggleToolBar(m_Window.ToolBar_Edit, m_Window.PopupMenu_ToolBar_Edit, m_Window.MainMenu_ViewToolBarEdit);
}
void TShellCommands::MainMenu_ViewToolBarBuildClick() {
    ToggleToolBar(m_Window.ToolBar_Build, m_Window.PopupMenu_ToolBar_Build,
                  m_Window.MainMenu_ViewToolBarBuild);
}
void TShellCommands::MainMenu_ViewToolBarDebugClick() {
    ToggleToolBar(m_Window.ToolBar_Debug, m_Window.PopupMenu_ToolBar_Debug,
                  m_Window.MainMenu_ViewToolBarDebug);
}

// Opens a manual from the subfolder "Help" of the program folder. Both Chinese languages use the same file.
void TShellCommands::OpenManual(const char *english, const char *chinese) {
    const QString manual = FindFile(ProgramFolder() + "Help/" + (g_iLanguage == 0 ? english : chinese));
    if (manual.isEmpty()) return ShowMessageWindow(txNoHelpFile);
    if (!QDesktopServices::openUrl(QUrl::fromLocalFile(manual))) ShowMessageWindow(txCannotOpenFile);
}
void TShellCommands::MainMenu_HelpHelpClick() {
    OpenManual("UM-ZentraIDE_EV12.pdf", "UM-ZentraIDE_SV12.pdf");
}
void TShellCommands::MainMenu_Help_C_umClick() {
    OpenManual("UM-CorvoXX_C_Compiler_EV13.pdf", "UM-CorvoXX_C_Compiler_SV12.pdf");
}
void TShellCommands::MainMenu_Help_ASM_umClick() {
    OpenManual("UM-ZentraIDEASM_EV14.pdf", "UM-ZentraIDEASM_SV13.pdf");
}

void TShellCommands::MainMenu_HelpAboutClick() { Form_AboutWindow->ShowModal(); }
