#include "ide/shell/ui/ShellCommands.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/ProgramLink.h"
#include "platform/controls/SynEdit.h"
#include "platform/controls/ValueListEditor.h"
#include "platform/controls/VirtualStringTree.h"
#include "probelink/SoftwareBoard.h"
#include "tests/ide/IdeTest.h"

#include <QAbstractSpinBox>
#include <QAccessible>
#include <QComboBox>
#include <QDesktopServices>
#include <QElapsedTimer>
#include <QHeaderView>
#include <QLineEdit>
#include <QProcess>
#include <QProxyStyle>
#include <QRegularExpression>
#include <QScreen>
#include <QStyleOptionTab>
#include <QTabBar>
#include <QTest>
#include <QThread>

class MainWindow : public IdeTest {
protected:
    // Shows the window, and waits until the floating panels are shown, too.
    void Show() {
        Window->show();
        for (int i = 0; i < 3; ++i)
            QCoreApplication::processEvents();
    }
    // Returns the upper panel's share of the height of both panels.
    static double Share(const QWidget &upper, const QWidget &lower) {
        return double(upper.height()) / (upper.height() + lower.height());
    }
};

TEST_F(MainWindow, ShowsEveryTextInEachLanguage) {
    Window->show();
    for (unsigned language : {1, 2, 0}) {
        Window->Shell->ApplyLanguage(language);
        for (QAction *item : Window->findChildren<QAction *>(QRegularExpression("Menu_")))
            EXPECT_NE(item->text(), "") << item->objectName().toStdString();
        for (QTabWidget *pages : {Window->PageControl_PFM, Window->PageControl_OS, Window->PageControl_CVAV,
                                  Window->PageControl_WIP})
            for (int i = 0; i < pages->count(); ++i)
                EXPECT_NE(pages->tabText(i), "") << pages->objectName().toStdString();
        SavePicture(*Window, QString("MainWindow-%1").arg(language));
    }
}

// Returns the names by which a screen reader announces the control. For a combo box, only its label is used,
// because Qt returns the current entry as its name.
static QStringList NamesOf(QWidget &control) {
    const QAccessibleInterface &seen = *QAccessible::queryAccessibleInterface(&control);
    QStringList names;
    for (const auto &[label, relation] : seen.relations(QAccessible::Label))
        names << label->text(QAccessible::Name);
    if (!qobject_cast<QComboBox *>(&control)) names << seen.text(QAccessible::Name);
    names.removeAll(QString());
    return names;
}

static bool IsField(const QWidget &control) {
    const QWidget *parent = control.parentWidget(); // a combo box or spin box can contain other fields
    return control.focusPolicy() != Qt::NoFocus && !qobject_cast<const QComboBox *>(parent) &&
           !qobject_cast<const QAbstractSpinBox *>(parent) && !control.inherits("QComboBoxListView") &&
           (qobject_cast<const QLineEdit *>(&control) || qobject_cast<const QComboBox *>(&control) ||
            qobject_cast<const QAbstractSpinBox *>(&control) ||
            qobject_cast<const QAbstractScrollArea *>(&control));
}

TEST_F(MainWindow, FieldsAndToolButtonsHaveAccessibleNames) {
    Write("main.asm", "; text\n");
    TProjectManager project = NewProject({"main.asm"});
    project.m_MainFile = "main.asm";
    ASSERT_TRUE(project.SaveToFile(File("Demo.prj"), 0, 0));
    ASSERT_TRUE(OpenProject(File("Demo.prj")));
    ASSERT_TRUE(Window->Pages.OpenFileInPage(File("main.asm")));
    std::vector<QWidget *> windows{Window.get()};
    for (const auto &form : Forms)
        windows.push_back(form.get());
    for (g_iLanguage = 0; g_iLanguage < 3; ++g_iLanguage) {
        Window->Shell->ApplyLanguage(g_iLanguage);
        QStringList buttons;
        for (QToolButton *button : Window->findChildren<QToolButton *>(QRegularExpression("^ToolButton_")))
            buttons << NamesOf(*button);
        EXPECT_EQ(buttons.removeDuplicates(), 0) << g_iLanguage;
        for (QWidget *window : windows) {
            window->show();
            for (QWidget *control : window->findChildren<QWidget *>())
                EXPECT_TRUE(!IsField(*control) || !NamesOf(*control).isEmpty())
                    << window->metaObject()->className() << ": " << control->metaObject()->className();
            for (const QLabel *label : window->findChildren<QLabel *>()) // a "&" would create a shortcut
                EXPECT_FALSE(label->buddy() && label->text().contains('&')) << label->text().toStdString();
            if (window != Window.get()) window->hide();
        }
    }
    g_iLanguage = 0;
}

TEST_F(MainWindow, LayoutAndSettingsAreRestoredAfterARestart) {
    Show();
    Window->MainMenu_ViewCVariables->trigger();
    Window->Panel_PFM->hide();
    Window->addDockWidget(Qt::RightDockWidgetArea, Window->Panel_OS);
    Window->Panel_WIP->setFloating(true);
    const QRect rect(120, 90, 1000, 150);
    Window->Panel_WIP->setGeometry(rect);
    Window->setGeometry(40, 50, 1100, 580);
    Window->MainMenu_ViewRegistersViewer->trigger();
    Window->resizeDocks({Window->Panel_OS, Window->Panel_Registers}, {130, 330}, Qt::Vertical);
    const double share = Share(*Window->Panel_OS, *Window->Panel_Registers);
    Window->MainMenu_ToolsLanguageSimplifiedChinese->trigger();
    Window->MainMenu_ViewOutput->setShortcut(QKeySequence("Ctrl+Alt+O"));
    Window->MainMenu_HelpAbout->setShortcut({});
    Window->MainMenu_ViewToolBarEdit->trigger();
    Window->VirtualStringTree_ASM_R_Plane->header()->resizeSection(1, 211);
    const int last = Window->VirtualStringTree_Registers_F0->header()->count() - 1,
              width = Window->VirtualStringTree_Registers_F0->header()->sectionSize(last - 1);
    Window->PopupMenu_Register_Value->setChecked(false); // now the previous column fills the table
    Window->SaveIDESettingFile();
    Stop();
    g_iLanguage = 0;

    Start();
    Show();
    EXPECT_EQ(g_iLanguage, 1u);
    EXPECT_EQ(QCoreApplication::translate("QPlatformTheme", "&Yes"), QString::fromUtf8("是(&Y)"));
    EXPECT_EQ(Window->geometry(), QRect(40, 50, 1100, 580));
    EXPECT_EQ(Window->Panel_WIP->geometry(), rect);
    EXPECT_FALSE(Window->Panel_CVAV->isHidden());
    EXPECT_TRUE(Window->Panel_PFM->isHidden());
    EXPECT_EQ(Window->dockWidgetArea(Window->Panel_OS), Qt::RightDockWidgetArea);
    EXPECT_NEAR(Share(*Window->Panel_OS, *Window->Panel_Registers), share, 0.05);
    EXPECT_TRUE(Window->Panel_WIP->isFloating());
    EXPECT_TRUE(Window->ToolBar_Edit->isHidden());
    EXPECT_FALSE(Window->MainMenu_ViewToolBarEdit->isChecked());
    EXPECT_FALSE(Window->ToolBar_File->isHidden());
    EXPECT_EQ(Window->VirtualStringTree_ASM_R_Plane->header()->sectionSize(1), 211);
    Window->PopupMenu_Register_Value->setChecked(true);
    EXPECT_EQ(Window->VirtualStringTree_Registers_F0->header()->sectionSize(last - 1), width);
    EXPECT_EQ(Window->MainMenu_ViewOutput->shortcut(), QKeySequence("Ctrl+Alt+O"));
    g_iLanguage = 0;
}

TEST_F(MainWindow, StoredShortcutIsTakenFromOtherCommands) {
    Stop();
    ASSERT_TRUE(WriteFile(Home.filePath("default.ini"), "[KeyAssignments]\nMainMenu_BuildBuild=119\n"));
    Start();
    EXPECT_EQ(Window->MainMenu_BuildBuild->shortcut(), QKeySequence("F8"));
    // F8 is also the default shortcut of Step Out. A shortcut does not work if two commands have it, so Step
    // Out has lost it.
    EXPECT_TRUE(Window->MainMenu_DebugStepOut->shortcut().isEmpty());
}

TEST_F(MainWindow, WindowsStoredOffScreenAreMovedBack) {
    for (const char *window : {"Window_Left=9000\nWindow_Width=600\nWindow_Height=400\n",
                               "Window_Left=9000\nWindow_Width=9000\nWindow_Height=9000\n",
                               "Window_Left=0\nWindow_Width=9000\nWindow_Height=9000\n"}) {
        Stop();
        ASSERT_TRUE(WriteFile(Home.filePath("default.ini"),
                              QByteArray("[Window]\nPanel_Left_Width=9000\n") + window +
                                  "[Position]\nPanel_OS_Dock=0\nPanel_OS_DockParent=\nPanel_OS_Top=-9000\n"));
        Start();
        Show();
        const QRect screen = Window->screen()->geometry();
        EXPECT_TRUE(screen.contains(Window->geometry().adjusted(0, -15, 0, 0)))
            << "the window or its title bar is off the screen";
        EXPECT_TRUE(Window->Panel_OS->isFloating());
        EXPECT_TRUE(screen.contains(Window->Panel_OS->geometry().center()));
        EXPECT_LT(Window->Panel_PFM->width(), Window->width() / 2);
    }
}

TEST_F(MainWindow, ShrinkingLeavesRoomForTheEditor) {
    Window->setGeometry(20, 30, 1900, 900);
    Show();
    Window->MainMenu_ViewRegistersViewer->trigger();
    ASSERT_TRUE(QTest::qWaitFor([&] { return Window->Panel_Registers->width() > 400; }));
    QTest::qWait(200);
    Window->resize(1000, 600);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Window->Panel_Editor->width() > 400; }))
        << Window->Panel_Editor->width();
    SavePicture(*Window, "Small");
    QTest::qWait(200);

    // The size before maximising is stored, even if the window has also been minimised.
    Window->showMaximized();
    Window->showMinimized();
    Window->setWindowState(Qt::WindowMaximized);
    QTest::qWait(200);
    Window->SaveIDESettingFile();
    EXPECT_TRUE(Window->Settings.m_bMaximum);
    EXPECT_EQ(Window->Settings.m_iWindowWidth, 1000);
    EXPECT_EQ(Window->Settings.m_iWindowHeight, 600);
}

TEST_F(MainWindow, ViewMenuShowsPanelsAndToolBars) {
    Show();
    EXPECT_TRUE(Window->Panel_Registers->isHidden());
    Window->MainMenu_ViewRegistersViewer->trigger();
    EXPECT_FALSE(Window->Panel_Registers->isHidden());
    EXPECT_FALSE(Window->Panel_Registers->isFloating());
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return Window->Panel_Registers->width() == Window->width() / 4; }, 10000));
    EXPECT_FALSE(Window->windowIcon().isNull());
    Window->MainMenu_ViewProgramMemory->trigger();
    EXPECT_EQ(Window->PageControl_WIP->currentWidget(), Window->TabSheet_ProgramMemory);
    EXPECT_TRUE(Window->SynEdit_ProgramMemory->hasFocus());
    Window->MainMenu_ViewICEStatusStack->trigger();
    EXPECT_TRUE(Window->ValueListEditor_ICE->hasFocus());

    Window->PopupMenu_ToolBar_Debug->trigger();
    EXPECT_TRUE(Window->ToolBar_Debug->isHidden());
    EXPECT_FALSE(Window->MainMenu_ViewToolBarDebug->isChecked());
    Window->MainMenu_ViewToolBarDebug->trigger();
    EXPECT_FALSE(Window->ToolBar_Debug->isHidden());
    EXPECT_TRUE(Window->PopupMenu_ToolBar_Debug->isChecked());
}

TEST_F(MainWindow, ViewMenuShowsPagesWithHiddenTabs) {
    Window->Brand.SupportCProject = false; // hides the tab of the function list
    Show();
    Window->MainMenu_ViewFunctionViewer->trigger();
    EXPECT_TRUE(Window->ListBox_FunctionList->hasFocus());
}

// Imitates desktop styles that reserve space next to the text of a tab.
class TStyleWithWideTabs : public QProxyStyle {
    QRect subElementRect(SubElement element, const QStyleOption *option,
                         const QWidget *widget) const override {
        const QRect rect = QProxyStyle::subElementRect(element, option, widget);
        return element == SE_TabBarTabText ? rect.adjusted(12, 0, -12, 0) : rect;
    }
};

TEST_F(MainWindow, PanelTabsAreNeverCutOff) {
    Show();
    const QTabBar &tabs = *Window->PageControl_PFM->tabBar();
    static_cast<QProxyStyle &>(*tabs.style()).setBaseStyle(new TStyleWithWideTabs);
    for (int i = 0; i < tabs.count(); ++i) {
        QStyleOptionTab tab;
        tab.initFrom(&tabs);
        tab.rect = tabs.tabRect(i);
        tab.text = tabs.tabText(i);
        EXPECT_GE(tabs.style()->subElementRect(QStyle::SE_TabBarTabText, &tab, &tabs).width(),
                  tabs.fontMetrics().horizontalAdvance(tab.text));
    }
}

class TViewer : public QObject { // replaces the desktop's PDF viewer
    Q_OBJECT
public:
    TViewer() { QDesktopServices::setUrlHandler("file", this, "Open"); }
    ~TViewer() override { QDesktopServices::unsetUrlHandler("file"); }
    QStringList Opened;
public slots:
    void Open(const QUrl &file) { Opened << file.fileName(); }
};

TEST_F(MainWindow, LongOutputLinesShowTheStartOfTheMessage) {
    Show();
    QListWidget &list = *Window->ListBox_Output;
    const auto picture = [&](const QString &line) {
        list.clear();
        list.addItem(line);
        return list.viewport()->grab(list.visualItemRect(list.item(0))).toImage();
    };
    const QString more(300, 'm'), location = "/" + more + "/main.c(3): ";
    for (const auto &[begin, end] : {std::pair(QString(), more), {location, QString()}, {location, more}})
        EXPECT_NE(picture(begin + "Error" + end), picture(begin + "Warning" + end)) << begin.toStdString();
}

TEST_F(MainWindow, HelpMenuOpensTheManualsInTheCurrentLanguage) {
    TViewer viewer;
    for (g_iLanguage = 0; g_iLanguage < 2; ++g_iLanguage)
        for (QAction *item :
             {Window->MainMenu_HelpHelp, Window->MainMenu_Help_C_um, Window->MainMenu_Help_ASM_um})
            item->trigger();
    g_iLanguage = 0;
    EXPECT_EQ(viewer.Opened, QStringList({"UM-ZentraIDE_EV12.pdf", "UM-CorvoXX_C_Compiler_EV13.pdf",
                                          "UM-ZentraIDEASM_EV14.pdf", "UM-ZentraIDE_SV12.pdf",
                                          "UM-CorvoXX_C_Compiler_SV12.pdf", "UM-ZentraIDEASM_SV13.pdf"}));

    QFile::remove(Home.filePath("Help")); // this is a link to the manuals
    Dialogs.Answer("Can not Find Help File!", mrOk);
    Window->MainMenu_HelpHelp->trigger();
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(MainWindow, WrongPasswordOfTheChipFilesIsReported) {
    Stop();
    ASSERT_TRUE(WriteFile(Home.filePath("ChipFiles.ini"), "[ChipFiles]\nPassword=wrong\n"));
    Dialogs.Answer("catch in TUiProcess::LoadUi", mrOk);
    Start();
    EXPECT_TRUE(Dialogs.Finished());
    EXPECT_EQ(Window->ListBox_Output->findItems("ChipFiles.ini", Qt::MatchContains).size(), 1);
}

static const char Program[] = PROGRAM_FOLDER "/ZentraIDE";

// Starts the IDE, and waits until its event loop is running.
static void StartIde(QProcess &ide) {
    ide.start(Program);
    ASSERT_TRUE(ide.waitForStarted());
    QElapsedTimer time;
    time.start();
    while (!TProgramWindow::Find("TApplication", "ZentraIDE").Send(ProgramMessage::Show, 0, {}, 1000) &&
           time.elapsed() < 20000)
        QThread::msleep(20);
}

TEST_F(MainWindow, SecondInstanceExits) {
    QProcess first, second;
    StartIde(first);
    second.start(Program, {"/my.prj"});
    EXPECT_TRUE(second.waitForFinished(20000));
    EXPECT_EQ(second.exitCode(), 0);
    EXPECT_TRUE(second.readAllStandardError().contains("/my.prj"));

    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert(SoftwareBoard::FolderVariable, "/board");
    second.setProcessEnvironment(environment);
    second.start(Program, {"/my.prj"});
    EXPECT_TRUE(second.waitForFinished(20000));
    EXPECT_TRUE(second.readAllStandardError().contains("software board"));
    EXPECT_EQ(first.state(), QProcess::Running);
    first.kill();
    first.waitForFinished();
}

TEST_F(MainWindow, SavesItsSettingsBeforeASignalEndsIt) {
    QProcess ide;
    StartIde(ide);
    QFile::remove(Home.filePath("default.ini"));
    ide.terminate();
    EXPECT_TRUE(ide.waitForFinished(20000));
    EXPECT_TRUE(QFile::exists(Home.filePath("default.ini")));
    EXPECT_EQ(ide.exitStatus(), QProcess::CrashExit); // otherwise, Ctrl+C would not end a shell script
}

#include "MainWindowTest.moc"
