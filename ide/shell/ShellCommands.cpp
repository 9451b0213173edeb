#include "ide/shell/ShellCommands.h"

#include "ide/chip/BinFile.h"
#include "ide/chip/ChipProperty.h"
#include "ide/picc/LentFiles.h"
#include "ide/project/NewProjectWindow.h"
#include "ide/settings/HighlighterColors.h"
#include "ide/settings/OptionsWindow.h"
#include "ide/shell/AboutWindow.h"
#include "ide/shell/Banner.h"
#include "ide/shell/MainWindow.h"
#include "ide/shell/Shortcut.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Paths.h"
#include "platform/TraceSink.h"
#include "platform/controls/SynCppSyn.h"
#include "platform/controls/SynGeneralSyn.h"

#include <QApplication>
#include <QDesktopServices>
#include <QDir>
#include <QFileInfo>
#include <QHeaderView>
#include <QLibraryInfo>
#include <QMenuBar>
#include <QScreen>
#include <QShortcut>
#include <QSplashScreen>

TShellCommands::TShellCommands(TForm_MainWindow &window) : m_Window(window) {}
TShellCommands::~TShellCommands() = default;

void TShellCommands::BindCommands() {
    using T = TForm_MainWindow;
    T &w = m_Window;
    w.Bind(w.MainMenu_ToolsLanguageEnglish, &T::MainMenu_ToolsLanguageEnglishClick);
    w.Bind(w.MainMenu_ToolsLanguageSimplifiedChinese, &T::MainMenu_ToolsLanguageSimplifiedChineseClick);
    w.Bind(w.MainMenu_ToolsLanguageTraditionalChinese, &T::MainMenu_ToolsLanguageTraditionalChineseClick);
    w.Bind(w.MainMenu_ViewProjectManager, &T::MainMenu_ViewProjectManagerClick);
    w.Bind(w.MainMenu_ViewFunctionViewer, &T::MainMenu_ViewFunctionViewerClick);
    w.Bind(w.MainMenu_ViewMemoryWindow, &T::MainMenu_ViewMemoryWindowClick);
    w.Bind(w.MainMenu_ViewRegistersViewer, &T::MainMenu_ViewRegistersViewerClick);
    w.Bind(w.MainMenu_ViewWatch, &T::MainMenu_ViewWatchClick);
    w.Bind(w.MainMenu_ViewICEStatusStack, &T::MainMenu_ViewICEStatusStackClick);
    w.Bind(w.MainMenu_ViewProgramMemory, &T::MainMenu_ViewProgramMemoryClick);
    w.Bind(w.MainMenu_ViewCVariables, &T::MainMenu_ViewCVariablesClick);
    w.Bind(w.MainMenu_ViewASMFPlane1, &T::MainMenu_ViewASMFPlane1Click);
    w.Bind(w.MainMenu_ViewASMFPlane2, &T::MainMenu_ViewASMFPlane2Click);
    w.Bind(w.MainMenu_ViewASMRPlane, &T::MainMenu_ViewASMRPlaneClick);
    w.Bind(w.MainMenu_ViewOutput, &T::MainMenu_ViewOutputClick);
    w.Bind(w.MainMenu_HelpHelp, &T::MainMenu_HelpHelpClick);
    w.Bind(w.MainMenu_Help_C_um, &T::MainMenu_Help_C_umClick);
    w.Bind(w.MainMenu_Help_ASM_um, &T::MainMenu_Help_ASM_umClick);
    w.Bind(w.MainMenu_HelpAbout, &T::MainMenu_HelpAboutClick);
    w.Bind(w.MainMenu_ViewFindandSearchResult, &T::MainMenu_ViewFindandSearchResultClick);
    for (QAction *item : {w.MainMenu_ViewToolBarFile, w.PopupMenu_ToolBar_File})
        w.Bind(item, &T::MainMenu_ViewToolBarFileClick);
    for (QAction *item : {w.MainMenu_ViewToolBarEdit, w.PopupMenu_ToolBar_Edit})
        w.Bind(item, &T::MainMenu_ViewToolBarEditClick);
    for (QAction *item : {w.MainMenu_ViewToolBarBuild, w.PopupMenu_ToolBar_Build})
        w.Bind(item, &T::MainMenu_ViewToolBarBuildClick);
    for (QAction *item : {w.MainMenu_ViewToolBarDebug, w.PopupMenu_ToolBar_Debug})
        w.Bind(item, &T::MainMenu_ViewToolBarDebugClick);
}

// Runs in the window's constructor, when no other form exists yet.
void TShellCommands::FormCreate() {
    TLentFiles().PutBack(); // of a build that was cut off
    m_UiProcess.LoadUi(ProgramFolder() + "ui.xml");
    if (!m_UiProcess.IsOwnBrand) m_UiProcess.LoadChipMap(ProgramFolder() + "ChipMapping.xml");
    m_CompilerOptions.LoadFromFile(ProgramFolder() + "CompilerSetting.ini");

    m_DockLayout = std::make_unique<TDockLayout>(m_Window);
    m_Window.setWindowTitle(m_UiProcess.ApTitle + " " +
                            TBinFile::GetFileVersionText(QCoreApplication::applicationFilePath()));
    LoadIDESettingFile();
    m_DockLayout->PlaceWindow(m_Settings);
    ApplyLanguage(g_iLanguage);
    SetHighlighterColors();
    SendTraceString(g_asCmdLine + " ---in FormCreate");

    if (m_UiProcess.IsOwnBrand) {
        m_Splash = std::make_unique<QSplashScreen>(ProductBanner(m_UiProcess.ApTitle, {363, 282}),
                                                   Qt::WindowStaysOnTopHint);
        new QShortcut(Qt::Key_Escape, m_Splash.get(), m_Splash.get(), &QWidget::close);
        m_Splash->show();
        m_Splash->repaint(); // now, before the other forms are made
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
}

void TShellCommands::SwitchLanguage(unsigned language) {
    ApplyLanguage(language);
    g_iLanguage = language;
}

// Settings that a menu item's check mark shows.
static const struct {
    QAction *TMainWindowControls::*Item;
    bool TIdeSettings::*Setting;
} CheckMarks[] = {
    {&TMainWindowControls::MainMenu_ViewLCDEditor, &TIdeSettings::m_bLCDEditorVisible},
    {&TMainWindowControls::PopupMenu_Register_Binary, &TIdeSettings::m_bRegistersShowBin},
    {&TMainWindowControls::PopupMenu_Register_Hexadecimal, &TIdeSettings::m_bRegistersShowHex},
    {&TMainWindowControls::PopupMenu_Register_Value, &TIdeSettings::m_bRegistersShowValue},
    {&TMainWindowControls::PopupMenu_EQUWatch_Binary, &TIdeSettings::m_bEQUWatchShowBin},
    {&TMainWindowControls::PopupMenu_EQUWatch_Hexadecimal, &TIdeSettings::m_bEQUWatchShowHex},
    {&TMainWindowControls::PopupMenu_EQUWatch_Value, &TIdeSettings::m_bEQUWatchShowValue},
};

void TShellCommands::LoadIDESettingFile() {
    const QString path = ProgramFolder() + "default.ini", &project = m_Settings.m_asAutoOpenProjectName;
    const bool isFirstStart = !QFileInfo::exists(path);
    m_Settings.Load(path, m_Window.screen()->size());
    SendTraceString(isFirstStart ? "m_asAutoOpenProjectName = " + project + "  ---in LoadIDEDefaultSetting"
                                 : g_asCmdLine + " ---in LoadIDESettingFile");
    if (!g_asCmdLine.isEmpty()) {
        m_Settings.m_bAutoOpenProject = true;
        m_Settings.m_asAutoOpenProjectName = g_asCmdLine;
        if (!isFirstStart)
            SendTraceString("m_asAutoOpenProjectName = " + project +
                            " g_asCmdLine !=  ---in LoadIDESettingFile");
    }

    for (QAction *item : CommandItems())
        if (auto number = m_Settings.m_Shortcuts.constFind(item->objectName());
            number != m_Settings.m_Shortcuts.constEnd())
            item->setShortcut(*number ? QKeySequence(ShortcutOfNumber(*number)) : QKeySequence());

    for (const auto &[item, setting] : CheckMarks)
        (m_Window.*item)->setChecked(m_Settings.*setting);
    m_Window.BuildRecentFileMenu();
    m_Window.BuildRecentProjectMenu();
}

bool TShellCommands::SaveIDESettingFile() {
    TForm_MainWindow &w = m_Window;
    for (const auto &[item, setting] : CheckMarks)
        m_Settings.*setting = (w.*item)->isChecked();
    for (QAction *item : CommandItems())
        m_Settings.m_Shortcuts[item->objectName()] =
            item->shortcut().isEmpty() ? 0 : ShortcutNumber(item->shortcut()[0]);
    m_DockLayout->Store(m_Settings);
    for (std::size_t i = 0; i < m_Settings.ColumnViews.size(); ++i)
        for (int column = 0; column < int(m_Settings.m_ColumnWidths[i].size()); ++column)
            m_Settings.m_ColumnWidths[i][column] = ViewHeader(i)->sectionSize(column);

    const QString path = ProgramFolder() + "default.ini";
    const bool isSaved = m_Settings.Save(path);
    if (!isSaved) ReportUnwritten(path);
    return isSaved;
}

void TShellCommands::ReportUnwritten(const QString &path) {
    m_Window.ListBox_Output->addItem("Can not write " + QDir::toNativeSeparators(path));
}

QHeaderView *TShellCommands::ViewHeader(std::size_t view) const {
    return m_Window.findChild<QTreeView *>(m_Settings.ColumnViews[view].View)->header();
}

QList<QAction *> TShellCommands::CommandItems() const {
    // Entries of the recent lists and open pages have no name.
    auto shown = [](const QAction *item) { return item->isVisible() && !item->objectName().isEmpty(); };
    QList<QAction *> items;
    for (QAction *menu : m_Window.menuBar()->actions()) {
        if (!shown(menu)) continue;
        for (QAction *item : menu->menu()->actions()) {
            if (!shown(item)) continue;
            if (!item->menu())
                items << item;
            else
                for (QAction *deeper : item->menu()->actions())
                    if (shown(deeper)) items << deeper;
        }
    }
    return items << m_Window.MainMenu_DebugStepOut; // stands in no menu, but has a key
}

// A picture that is missing is left out; everything else goes on.
void TShellCommands::ApplyUiSettings() {
    TForm_MainWindow &w = m_Window;
    w.MainMenu_ToolsLanguageEnglish->setVisible(m_UiProcess.SupportEnglish);
    w.MainMenu_ToolsLanguageSimplifiedChinese->setVisible(m_UiProcess.SupportZhCn);
    w.MainMenu_ToolsLanguageTraditionalChinese->setVisible(m_UiProcess.SupportZhTw);

    bool c = m_UiProcess.SupportCProject;
    w.MainMenu_ViewWatch->setVisible(c);
    w.MainMenu_ViewCVariables->setVisible(c);
    w.PageControl_CVAV->setTabVisible(w.PageControl_CVAV->indexOf(w.TabSheet_CVariables), c);
    w.PageControl_WIP->setTabVisible(w.PageControl_WIP->indexOf(w.TabSheet_Watch), c);
    w.PageControl_PFM->setTabVisible(w.PageControl_PFM->indexOf(w.TabSheet_Functions), c);
    Form_OptionsWindow->ShowCPage(c);

    QIcon icon(FindFile(ProgramFolder() + m_UiProcess.Icon));
    if (!icon.isNull()) QApplication::setWindowIcon(icon); // of every window that has none of its own

    Form_AboutWindow->SetBrand(m_UiProcess);
    Form_NewProjectWindow->SetBrand(m_UiProcess);

    if (!m_UiProcess.IsOwnBrand)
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
    } else { // files may have changed meanwhile
        m_Window.Timer_ReloadFile->SetEnabled(true);
        m_Window.Timer_ReloadFileTimer();
    }
    m_Window.UpdateMenuState();
    m_Window.Timer_WebCheck->SetEnabled(false);
}

void TShellCommands::FirstShow() {
    m_bFirstTime = false;
    m_Window.InitOptions();
    if (m_Splash) QTimer::singleShot(500, &m_Window, [this] { m_Splash.reset(); });
    m_DockLayout->Restore(m_Settings);
    for (std::size_t i = 0; i < m_Settings.ColumnViews.size(); ++i) {
        QHeaderView *header = ViewHeader(i);
        for (int column = 0; column < header->count(); ++column) // a caption is never cut off
            header->resizeSection(
                column, std::max(m_Settings.m_ColumnWidths[i][column], header->sectionSizeHint(column)));
    }
    // Once the window stands: opening may ask and tell.
    QTimer::singleShot(0, &m_Window,
                       [this] { Guarded("TForm_MainWindow::FormPaint", [this] { OpenFirstProject(); }); });
}

void TShellCommands::OpenFirstProject() {
    const QString project = m_Settings.m_asAutoOpenProjectName;
    const bool isNamed = !g_asCmdLine.isEmpty();
    const auto trace = [&](const QString &text, const QString &point) {
        SendTraceString(text + project + "  ---in FormPaint" + point);
    };
    SendTraceString("m_asAutoOpenProjectName =" + project + " g_asCmdLine=" + g_asCmdLine +
                    "  ---in FormPaint 0.0");
    if (isNamed)
        trace(" m_bFirstTime = true ", " 0.1");
    else if (!m_Settings.m_bAutoOpenProject || !QFileInfo::exists(project))
        return trace(" m_bFirstTime = true and m_bAutoOpenProject && "
                     "FileExists(m_asAutoOpenProjectName)== false ",
                     "2");
    if (!m_Window.NewOrOpenProject(true, project, {}, {}, {})) return;
    m_Window.activateWindow();
    trace(" m_bFirstTime = true and NewOrOpenProject", isNamed ? " 0.2" : "1");
}

// What refers to something else goes before it.
void TShellCommands::FormDestroy() {
    m_Window.CloseDebugger();
    m_Window.AttachRegisterViews(nullptr);
    m_Window.m_pChipProperty.reset();
    m_Window.m_pProjectManager.reset();
    m_Window.DeleteMemoryPanels();
    QTabWidget &pages = *m_Window.PageControl_Edit;
    while (pages.count())
        delete pages.widget(pages.count() - 1);
}

void TShellCommands::ShowPage(QDockWidget *panel, QTabWidget *pages, QWidget *page) {
    ShowDockedPanel(panel);
    pages->setCurrentWidget(page);
}

#define SHOW_PAGE(item, panel, page)                                                                         \
    void TShellCommands::item##Click() {                                                                     \
        ShowPage(m_Window.Panel_##panel, m_Window.PageControl_##panel, m_Window.TabSheet_##page);            \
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

// The View menu and the tool bars' popup menu hold one item each for a tool bar; both show the same state.
static void SwitchToolBar(QToolBar *bar, QAction *popupItem, QAction *menuItem) {
    bar->setVisible(bar->isHidden());
    for (QAction *item : {popupItem, menuItem})
        item->setChecked(!bar->isHidden());
}
void TShellCommands::MainMenu_ViewToolBarFileClick() {
    SwitchToolBar(m_Window.ToolBar_File, m_Window.PopupMenu_ToolBar_File, m_Window.MainMenu_ViewToolBarFile);
}
void TShellCommands::MainMenu_ViewToolBarEditClick() {
    SwitchToolBar(m_Window.ToolBar_Edit, m_Window.PopupMenu_ToolBar_Edit, m_Window.MainMenu_ViewToolBarEdit);
}
void TShellCommands::MainMenu_ViewToolBarBuildClick() {
    SwitchToolBar(m_Window.ToolBar_Build, m_Window.PopupMenu_ToolBar_Build,
                  m_Window.MainMenu_ViewToolBarBuild);
}
void TShellCommands::MainMenu_ViewToolBarDebugClick() {
    SwitchToolBar(m_Window.ToolBar_Debug, m_Window.PopupMenu_ToolBar_Debug,
                  m_Window.MainMenu_ViewToolBarDebug);
}

// The manuals come with the installation; both Chinese languages share one.
void TShellCommands::OpenManual(const char *english, const char *chinese) {
    const QString manual = FindFile(ProgramFolder() + "Help/" + (g_iLanguage == 0 ? english : chinese));
    if (manual.isEmpty()) return m_Window.ShowMessageWindow(txNoHelpFile);
    if (!QDesktopServices::openUrl(QUrl::fromLocalFile(manual))) m_Window.ShowMessageWindow(txCannotOpenFile);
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
