#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/PanelCommands.h"
#include "ide/debugger/ui/RunCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/ui/Messages.h"
#include "ide/variables/EQUWatchVirtualTreeView.h"
#include "platform/ProgramLink.h"
#include "platform/SharedStruct.h"
#include "platform/controls/StringGrid.h"
#include "platform/controls/VirtualStringTree.h"
#include "probelink/Probelink.h"
#include "tests/ide/BoardProjectTest.h"

#include <QDialog>
#include <QLineEdit>
#include <QTest>

namespace {

// Debugs a sample project as a user does: on the simulator, unless a board is connected.
class DebugWindow : public BoardProjectTest {
protected:
    static constexpr const char *MustBuild = "Must Be Rebuild";

    void Build() {
        (Board ? Window->MainMenu_BuildBuildAndDownloadToICE : Window->MainMenu_BuildBuild)->trigger();
    }
    void OpenAndBuild(const QString &project) {
        OpenSample(project);
        if (Board) Window->UseSoftwareEmulator->trigger();
        Build();
        ASSERT_TRUE(TargetState.HasProgram());
    }

    // Returns the source line at the caret without its comment.
    QString Here() const { return Window->Pages.GetEditor()->GetLineText().section(';', 0, 0).simplified(); }
    int LineOf(const QString &text) const {
        const QString source = Window->Pages.GetEditor()->Text();
        EXPECT_TRUE(source.contains(text)) << text.toStdString();
        return source.left(source.indexOf(text)).count('\n') + 1;
    }
    int Byte(int address) {
        return uint8_t(Window->Target->Active().ReadMemory(TMemorySpace::FPlane)[address]);
    }

    QString Press(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
        QTest::keyClick(Window.get(), key, modifiers);
        return Here();
    }
    // Types into the open cell editor and presses Enter.
    static void TypeIntoCell(QAbstractItemView &view, const QString &text) {
        QLineEdit *editor = view.viewport()->findChildren<QLineEdit *>().value(0);
        ASSERT_TRUE(editor);
        QTest::keyClicks(editor, text);
        QTest::keyClick(editor, Qt::Key_Return);
        QCoreApplication::processEvents();
    }
    void Type(const QString &text) {
        Window->Pages.GetEditor()->insert(text);
        EXPECT_TRUE(Window->Pages.GetEditor()->IsModified());
    }

    // Starts a run and calls "act" while the program is running. "act" must end the run.
    void Run(QAction *command, const std::function<void()> &act) {
        QTimer::singleShot(30, qApp, [=, this] {
            EXPECT_TRUE(TargetState.IsInRun());
            EXPECT_FALSE(Window->Panels->CanWrite());
            act();
        });
        command->trigger();
        EXPECT_FALSE(TargetState.IsInRun());
        QCoreApplication::processEvents();
    }
    void ExpectAllSaid() { EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString(); }
};

// These tests run on the simulator and on the emulator board.
class DebugSession : public DebugWindow, public testing::WithParamInterface<const char *> {
protected:
    DebugSession() {
        if (OnBoard()) ConnectBoard("Corvo01");
    }
    static bool OnBoard() { return GetParam() == std::string("Board"); }
};
INSTANTIATE_TEST_SUITE_P(On, DebugSession, testing::Values("Simulator", "Board"),
                         [](const auto &target) { return std::string(target.param); });

} // namespace

TEST_F(DebugWindow, MovedProjectUsesMovedSources) {
    const QDir sample(SOURCE_FOLDER "/sample/projects/WeatherStation");
    for (const QString &file : sample.entryList(QDir::Files))
        Write((file == "readings.c" ? "first/src/" : "first/") + file, *ReadFile(sample.filePath(file)));
    const QString project = File("first/WeatherStation.prj"), source = "src/readings.c";
    // The project contains the absolute path of this source file.
    ASSERT_TRUE(WriteFile(project, ReadFile(project)->replace("<File>readings.c",
                                                              "<File>" + File("first/" + source).toUtf8())));
    ASSERT_TRUE(OpenProject(project));
    Window->MainMenu_FileSaveProject->trigger();
    EXPECT_FALSE(ReadFile(project)->contains("first")) << "a copied project must use its own files";
    TEditor *page = Window->Pages.OpenFileInPage(source);
    ASSERT_TRUE(page);
    ClickMargin(*page, LineOf("return sum"));
    Window->MainMenu_FileCloseAll->trigger();

    ASSERT_TRUE(QDir().rename(File("first"), File("second")));
    ASSERT_TRUE(OpenProject(File("second/WeatherStation.prj")));
    EXPECT_TRUE(Window->Pages.FindEditor(source));
    Build();
    Window->MainMenu_DebugGo->trigger();
    EXPECT_EQ(Here(), "return sum / count");
    EXPECT_EQ(Window->Pages.GetEditor()->GetFileName(), File("second/" + source));
    ExpectAllSaid();
}

TEST_F(DebugWindow, ChangeOfClosedFileIsAskedAboutOnce) {
    OpenAndBuild("DigitCounter");
    Window->Pages.CloseEditor(Window->Pages.FindEditor(File("segments.asm")));
    Write("segments.asm", Content("segments.asm") + "; pulled\n");
    Window->ListBox_Output->clear();
    Dialogs.Answer(MustBuild, mrNo);
    Press(Qt::Key_F7);
    EXPECT_EQ(Press(Qt::Key_F7), "clrf total+1") << "the old program must run";
    ExpectAllSaid();
    EXPECT_EQ(Output(), QStringList());

    Window->Current.Project->m_DataROMSize = 1; // a change in the project settings
    Dialogs.Answer(MustBuild, mrYes);
    Press(Qt::Key_F7);
    Press(Qt::Key_F7);
    ExpectAllSaid();
    EXPECT_EQ(Output().value(0), "Compiling ...");
}

TEST_P(DebugSession, DebugsAssemblerProgram) {
    ASSERT_TRUE(QTest::qWaitForWindowActive(Window.get()));
    OpenAndBuild("DigitCounter");
    EXPECT_EQ(Window->Pages.GetEditor()->CaretY(), 1) << "a build must not move the caret";
    EXPECT_TRUE(Window->Pages.GetEditor()->OnSpecialLineColors(LineOf("clrf    digit")));

    ClickMargin(*Window->Pages.GetEditor(), LineOf("call    segments"));
    EXPECT_EQ(Press(Qt::Key_F5), "call segments");

    // Changes the digit from 0 to 9, so that the counter starts again at 0. Also changes a register.
    TStringGrid &memory = *Window->StringGrid_F_Plane1;
    memory.setCurrentCell(0x20 / memory.columnCount(), 0x20 % memory.columnCount());
    QTest::keyClick(&memory, '0');
    TypeIntoCell(memory, "9");
    EXPECT_EQ(Byte(0x20), 9);
    TVirtualStringTree &registers = *Window->VirtualStringTree_Registers_F0;
    TVirtualNode *portB = registers.Nodes.First();
    while (portB && !portB->Data<_RegNode>().Name.contains("PBD"))
        portB = portB->Next();
    ASSERT_TRUE(portB);
    registers.Edit(portB, 2);
    TypeIntoCell(registers, "A5");
    EXPECT_EQ(Byte(6), 0xA5);

    Window->MainMenu_ViewRegistersViewer->trigger();
    registers.Edit(portB, 2);
    QTest::keyClick(QApplication::focusWidget(), 'C');
    Window->Run->Timer_AutoSingleStepTimer(); // steps into the other file
    Window->StopStepTimers();
    EXPECT_EQ(Here(), "addwf PCL,F");
    ASSERT_TRUE(registers.isAncestorOf(QApplication::focusWidget())) << "the user is still typing the value";
    QTest::keyClick(QApplication::focusWidget(), '7');
    Press(Qt::Key_F6);
    EXPECT_EQ(Byte(6), 0xC7) << "the step must use the typed value";
    EXPECT_EQ(Press(Qt::Key_F8), "movwf PBD"); // steps out of the other file
    EXPECT_EQ(Press(Qt::Key_F7), "call count");
    EXPECT_EQ(Byte(6), 0x3F);
    EXPECT_EQ(Press(Qt::Key_F7), "goto show");
    EXPECT_EQ(Byte(0x20), 0);
    Window->Pages.GetEditor()->GotoLine(LineOf("movlw   10"));
    EXPECT_EQ(Press(Qt::Key_F4, Qt::ControlModifier), "movlw 10");
    SavePicture(*Window, QString("SessionOn") + GetParam());

    Press(Qt::Key_E, Qt::ControlModifier); // removes all breakpoints, so the run does not end
    const auto press = [this](Qt::Key key) { return [=, this] { Press(key); }; };
    Run(Window->MainMenu_DebugGo, press(Qt::Key_F4));
    EXPECT_EQ(TargetState.LastCommand, dsPause);
    Run(Window->MainMenu_DebugGo, [this] {
        Press(Qt::Key_F6);
        Press(Qt::Key_F4);
    });
    EXPECT_EQ(TargetState.LastCommand, dsPause) << "Pause must cancel the step";
    Run(Window->MainMenu_DebugGo, press(Qt::Key_F9));
    EXPECT_EQ(Here(), "clrf digit");
    Run(Window->MainMenu_DebugGo, [this] {
        ClickMargin(*Window->Pages.GetEditor(), LineOf("call    count"));
        EXPECT_TRUE(Output().value(Output().size() - 1).contains("To use the changed breakpoints"));
        Press(Qt::Key_F9);
        Press(Qt::Key_F5);
    });
    EXPECT_EQ(Here(), "call count") << "Go must start again after the reset";
    Press(Qt::Key_E, Qt::ControlModifier);
    Run(Window->MainMenu_DebugFreeRun, press(Qt::Key_F6));
    EXPECT_EQ(TargetState.LastCommand, dsSingleStep);

    Run(Window->MainMenu_DebugGo, [this] {
        Window->Pages.OpenFileInPage(File("main.asm"))->GotoLine(LineOf("clrf    digit"));
        Type("        nop\n");
        Build();
    });
    EXPECT_EQ(Here(), "nop");
    EXPECT_EQ(Window->LastBuild.Messages.Errors, 0);

    Run(Window->MainMenu_DebugGo, [this] { Window->MainMenu_FileCloseAll->trigger(); });
    EXPECT_FALSE(Window->Current.Project);
    ExpectAllSaid();

    if (Board) Dialogs.Answer("calculate the best IRCF", mrNo);
    ASSERT_TRUE(OpenProject(File("DigitCounter.prj")));
    Build();
    Dialogs.Answer("Exit", mrNo);
    Dialogs.Answer("Exit", mrYes);
    Run(Window->MainMenu_DebugGo, [this] {
        EXPECT_FALSE(Window->close());
        EXPECT_FALSE(Window->Target->Active().IsWorkWaiting()) << "after No, the program must continue";
        EXPECT_FALSE(Window->close());
        EXPECT_FALSE(Window->close());
        Press(Qt::Key_F6); // has no effect, because the IDE is closing
    });
    EXPECT_FALSE(Window->isVisible());
    ExpectAllSaid();
}

TEST_P(DebugSession, DebugsCProgram) {
    ASSERT_TRUE(QTest::qWaitForWindowActive(Window.get()));
    OpenAndBuild("WeatherStation");
    EXPECT_EQ(Press(Qt::Key_F6), "for (day = 0");
    ClickMargin(*Window->Pages.GetEditor(), LineOf("mean = average"));
    EXPECT_EQ(Press(Qt::Key_F5), "mean = average(measured, 3)");
    EXPECT_FALSE(Window->StatusBar_Edit_Panels[spDebugStatus]->autoFillBackground()) << "not running";
    Window->Current.Chip->BreakPoint = 1; // one breakpoint is enough for a step
    EXPECT_EQ(Press(Qt::Key_F7), "addRain()");
    EXPECT_EQ(Press(Qt::Key_F6), "for (half = 0");
    EXPECT_EQ(Press(Qt::Key_F6), "for (day = 0");
    EXPECT_EQ(Press(Qt::Key_F8), "done = 1");
    Window->Current.Chip->BreakPoint = 8;
    SavePicture(*Window, "SessionInC");

    EXPECT_EQ(Press(Qt::Key_F7), "while (done)");
    const auto isCurrentLineShown = [this] {
        const auto lines = Window->Debugger->LinesOf(File("main.c"));
        return bool(lines->GetLineInfos(LineOf("while (done)")) & dlCurrentLine);
    };
    Run(Window->MainMenu_DebugStepOver, [&] { // the loop never ends
        EXPECT_TRUE(QTest::qWaitFor([&] { return !isCurrentLineShown(); }));
        Press(Qt::Key_F4);
    });
    EXPECT_TRUE(isCurrentLineShown());

    // A build also stops automatic steps in an endless loop.
    g_iDebugTimerInterval = 1;
    Window->MainMenu_DebugAutoStepOver->trigger();
    QTimer::singleShot(100, qApp, [this] { Build(); });
    QTest::qWait(200);
    EXPECT_FALSE(Window->Timer_AutoStepOver->Enabled());
    g_iDebugTimerInterval = 500;
    ExpectAllSaid();
}

// The program contains a copy of the header's code for each source file that includes the header.
TEST_F(DebugWindow, StepsThroughCodeInHeader) {
    Write("station.h", "extern unsigned char lamp;\n"
                       "static void blink(void) {\n"
                       "    unsigned char i;\n"
                       "    for (i = 3; i > 0; i--)\n"
                       "        lamp++;\n"
                       "    while (lamp--) ;\n"
                       "    lamp = 5;\n"
                       "}\n");
    Write("readings.c", "#include \"station.h\"\nvoid other(void) { blink(); }\n");
    Write("main.c", "#include \"station.h\"\nunsigned char lamp;\nvoid other(void);\n"
                    "void main(void) { for (;;) { blink(); other(); } }\n");
    const QString project = "WeatherStation.prj";
    Write(project, *ReadFile(SOURCE_FOLDER "/sample/projects/WeatherStation/" + project));
    ASSERT_TRUE(OpenProject(File(project)));
    Build();
    ASSERT_TRUE(TargetState.HasProgram()) << Output().join('\n').toStdString();
    const auto pc = [this] { return Window->Target->Active().GetRegisterState().PC; };
    const int main = Window->Debugger->GetSCDObject().GetMainAddress();

    Window->Pages.OpenFileInPage("main.c")->GotoLine(4);
    Window->MainMenu_DebugRunToCursor->trigger();
    EXPECT_EQ(pc(), main) << "the program must not stop at the jump to main()";
    Window->MainMenu_DebugResetICE->trigger();
    Window->MainMenu_DebugSingleStep->trigger();
    EXPECT_EQ(pc(), main);

    Window->Pages.OpenFileInPage("station.h")->GotoLine(4);
    Window->MainMenu_DebugInsertRemoveBreakPoint->trigger();
    QSet<int> copies;
    for (int i = 0; i < 4; ++i) {
        Window->MainMenu_DebugGo->trigger();
        copies << pc();
        EXPECT_EQ(Here(), "for (i = 3");
        for (const char *next : {"lamp++", "for (i = 3", "lamp++", "for (i = 3", "lamp++", "for (i = 3",
                                 "while (lamp--)", "lamp = 5"}) {
            Window->MainMenu_DebugStepOver->trigger();
            ASSERT_EQ(Here(), next);
        }
    }
    EXPECT_EQ(copies.size(), 2);
    ExpectAllSaid();
}

// The user can select symbols and edit memory before the first build.
TEST_F(DebugWindow, OpenedProjectShowsNoOldValues) {
    OpenAndBuild("DigitCounter");
    constexpr int digit = 0x20;
    Window->Panels->WriteMemory(TMemoryPlane::F1, digit, "\xA5");
    CloseProject();
    ASSERT_TRUE(OpenProject(File("DigitCounter.prj")));

    TVirtualStringTree &symbols = *Window->VirtualStringTree_ASM_F_Plane1;
    Dialogs.OnForm("TForm_EQUWatchSelectData", [](QObject &) { return mrOk; });
    emit symbols.DoubleClicked();
    for (TVirtualNode *node = symbols.Nodes.First(); node; node = node->Next())
        EXPECT_NE(node->Data<STRUCT_EQU_WATCH_DATA>().HexValue, "A5");
    Window->Panels->WriteMemory(TMemoryPlane::F1, digit + 1, "\x01");
    EXPECT_EQ(Byte(digit), 0);
    ExpectAllSaid();
}

// After the switch, the panels still show the registers of the simulator.
TEST_F(DebugWindow, EditedBitKeepsOtherBitsOfTheBoard) {
    ConnectBoard("Corvo01");
    OpenSample("DigitCounter");
    constexpr int portA = 5;
    Window->Panels->WriteMemory(TMemoryPlane::F1, portA, "\xA5");
    Window->UseSoftwareEmulator->trigger();
    Window->MainMenu_DebugInitializeICEBoard->trigger();

    TVirtualStringTree &registers = *Window->VirtualStringTree_Registers_F0;
    TVirtualNode *bit = registers.Nodes.First();
    while (bit && !bit->Data<_RegNode>().Name.contains("PA1"))
        bit = bit->Next();
    ASSERT_TRUE(bit);
    Window->Target->Board->WriteMemory(TMemorySpace::FPlane, portA, 0x12);
    registers.Nodes.OnNewText(*bit, TRegisterTree::ValueColumn, "0");
    EXPECT_EQ(Byte(portA), 0x12) << "the user has closed the cell editor without a change";
    Window->Target->Board->WriteMemory(TMemorySpace::FPlane, portA, 0x10);
    registers.Nodes.OnNewText(*bit, TRegisterTree::ValueColumn, "1");
    EXPECT_EQ(Byte(portA), 0x12);
    ExpectAllSaid();
}

// After the user has switched from the simulator to the board, the panels still show the simulator's values.
TEST_F(DebugWindow, EditedDigitKeepsOtherDigitsOfTheBoard) {
    ConnectBoard("Corvo01");
    OpenSample("DigitCounter");
    Window->MainMenu_BuildBuild->trigger();
    Window->UseSoftwareEmulator->trigger();
    Window->MainMenu_DebugInitializeICEBoard->trigger();
    const auto row = [](const QAbstractItemView *view, int nameColumn, const char *name) {
        const QAbstractItemModel &model = *view->model();
        return model
            .match(model.index(0, nameColumn), Qt::DisplayRole, name, 1,
                   Qt::MatchEndsWith | Qt::MatchRecursive)
            .value(0);
    };
    constexpr int portA = 5, digit = 0x20;
    TVirtualStringTree *registers = Window->VirtualStringTree_Registers_F0,
                       *symbols = Window->VirtualStringTree_ASM_F_Plane1;
    TStringGrid *memory = Window->StringGrid_F_Plane1;
    const struct {
        QAbstractItemView *View;
        QModelIndex Cell;
        int Address;
    } cells[] = {
        {registers, row(registers, 0, "PAD").siblingAtColumn(TRegisterTree::BinColumn), portA},
        {symbols, row(symbols, 1, "digit").siblingAtColumn(TEQUWatchVirtualTreeView::BinColumn), digit},
        {memory, memory->model()->index(digit / memory->columnCount(), digit % memory->columnCount()), digit},
    };
    for (const auto &[view, cell, address] : cells) {
        SCOPED_TRACE(view->objectName().toStdString());
        Window->Target->Board->WriteMemory(TMemorySpace::FPlane, address, 0x10);
        const auto edit = [&](const QList<Qt::Key> &keys) {
            view->edit(cell);
            for (const Qt::Key key : keys)
                QTest::keyClick(QApplication::focusWidget(), key);
            QCoreApplication::processEvents();
        };
        edit({Qt::Key_Return});
        EXPECT_EQ(Byte(address), 0x10) << "the user has closed the cell editor without a change";
        edit({Qt::Key_End, Qt::Key_Backspace, Qt::Key_1, Qt::Key_Return});
        EXPECT_EQ(Byte(address), 0x11);
    }
    ExpectAllSaid();
}

// If the steps continued, the next one would load the program into the board and run it there.
TEST_F(DebugWindow, AutomaticStepsEndWhenTheTargetChanges) {
    ConnectBoard("Corvo01");
    OpenSample("DigitCounter");
    Window->MainMenu_BuildBuild->trigger();
    Window->MainMenu_DebugAutoStepOver->trigger();
    ASSERT_TRUE(Window->Timer_AutoStepOver->Enabled());
    Window->UseSoftwareEmulator->trigger();
    Window->Timer_AutoStepOver->SetInterval(1);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Window->Timer_AutoStepOver->Enabled(); }));
    EXPECT_FALSE(TargetState.HasProgram());
    ExpectAllSaid();
}

// New lines move the text, but the old program keeps its addresses.
TEST_F(DebugWindow, RunToCursorWorksInOldProgram) {
    OpenSample("RunningLight");
    TEditor &page = *Window->Pages.GetEditor();
    page.GotoLine(LineOf("call    delay"));
    page.insert("        nop\n");
    Build();
    page.SetCaretXY({1, 1});
    page.insert("; one\n; two\n; three\n");
    page.GotoLine(LineOf("call    delay"));
    Dialogs.Answer(MustBuild, mrNo);
    Window->MainMenu_DebugRunToCursor->trigger();
    EXPECT_EQ(Here(), "call delay");

    Window->PageControl_WIP->setCurrentWidget(Window->TabSheet_ProgramMemory);
    TSynEdit &listing = *Window->SynEdit_ProgramMemory;
    listing.setFocus();
    listing.SetCaretXY({1, int(listing.Text().left(listing.Text().indexOf("nop")).count('\n') + 1)});
    Window->MainMenu_DebugRunToCursor->trigger();
    EXPECT_EQ(Here(), "nop");

    // If there are no unsaved edits, the build uses the file that another program has written.
    Window->MainMenu_FileSave->trigger();
    Write("main.asm", "; theirs\n" + Content("main.asm"));
    page.setFocus();
    page.GotoLine(LineOf("rlf     lamp"));
    Dialogs.Answer(MustBuild, mrYes);
    Window->MainMenu_DebugRunToCursor->trigger();
    EXPECT_EQ(Here(), "rlf lamp,F");
    ExpectAllSaid();
}

TEST_P(DebugSession, StepsThroughRecursionAndTailCalls) {
    ASSERT_TRUE(QTest::qWaitForWindowActive(Window.get()));
    OpenSample("RunningLight");
    if (Board) Window->UseSoftwareEmulator->trigger();
    Window->Pages.GetEditor()->selectAll();
    Window->Pages.GetEditor()->replaceSelectedText(
        ".data\nn: .ds 1\n.code\n.org 0\n"
        "main:  movlw 3\n movwf n\n call down\n call twice\n goto main\n"
        "down:  decfsz n,F\n call down\n nop\n ret\n"
        "twice: call wait\n goto wait\n"
        "wait:  incf n,F\n ret\n");
    Build();
    ASSERT_TRUE(TargetState.HasProgram()) << Output().join('\n').toStdString();
    const std::pair<Qt::Key, QString> Steps[] = {
        {Qt::Key_F6, "movwf n"},
        {Qt::Key_F6, "call down"},
        {Qt::Key_F6, "down: decfsz n,F"},
        {Qt::Key_F6, "call down"},
        {Qt::Key_F6, "down: decfsz n,F"},
        {Qt::Key_F8, "nop"},
        {Qt::Key_F6, "ret"},
        {Qt::Key_F6, "call twice"}, // after the outermost call of "down"
        {Qt::Key_F6, "twice: call wait"},
        {Qt::Key_F7, "goto wait"},
        {Qt::Key_F8, "goto main"},
        {Qt::Key_F6, "main: movlw 3"},
        {Qt::Key_F6, "movwf n"},
        {Qt::Key_F6, "call down"},
        {Qt::Key_F6, "down: decfsz n,F"},
        {Qt::Key_F6, "call down"},
        {Qt::Key_F7, "nop"},
        {Qt::Key_F6, "ret"},
        {Qt::Key_F6, "call twice"},
    };
    for (const auto &[key, here] : Steps)
        ASSERT_EQ(Press(key), here);
}

TEST_F(DebugWindow, GoAsksBeforeRunningOldProgram) {
    Write("rates.inc"); // the project does not list this file
    OpenAndBuild("RunningLight");
    auto &w = *Window;
    Type(".include \"rates.inc\"\n");
    Build();
    const auto run = [&](const std::function<void()> &act) { Run(w.MainMenu_DebugGo, act); };
    const auto switchTarget = [&] { w.UseSoftwareEmulator->trigger(); };
    const struct {
        const char *What;
        std::function<void()> Act;
        bool Asks; // true: the user can refuse the build; false: the IDE only shows a message
    } cases[] = {
        {"an edit", [&] { Type("; edited\n"); }, true},
        {"an edit of an included file",
         [&] {
             w.Pages.OpenFileInPage("rates.inc");
             Type("; edited\n");
         },
         true},
        {"a save", [&] { Type("; saved\n"), w.MainMenu_FileSave->trigger(); }, true},
        {"a save during a run",
         [&] {
             Dialogs.Answer("must pause the debug process", mrOk);
             Dialogs.Answer(MustBuild, mrNo);
             int line = 0;
             run([&] {
                 w.Pages.OpenFileInPage("rates.inc");
                 Type("; saved\n"), w.MainMenu_FileSave->trigger();
                 line = w.Pages.GetEditor()->CaretY();
             });
             EXPECT_EQ(w.Pages.GetEditor()->CaretY(), line) << "the user continues to type here";
         },
         true},
        {"a change of the board's settings during a run",
         [&] {
             run([&] {
                 w.Inputs.Forget();
                 w.Target->StopThen([] {});
             });
         },
         true},
        {"a failed build",
         [&] {
             const QString good = w.Pages.GetEditor()->Text();
             Type("nonsense\n");
             w.MainMenu_BuildBuild->trigger();
             EXPECT_GT(w.LastBuild.Messages.Errors, 0);
             w.Pages.GetEditor()->selectAll();
             w.Pages.GetEditor()->replaceSelectedText(good);
         },
         false},
        {"a switch to the board and back", [&] { switchTarget(), switchTarget(); }, false},
        {"the project reopened",
         [&] {
             Dialogs.Answer("Save Before You Close", mrYes);
             EXPECT_TRUE(OpenProject(File("RunningLight.prj")));
         },
         false},
    };
    for (const auto &[what, act, asks] : cases) {
        SCOPED_TRACE(what);
        act();
        if (asks) {
            Dialogs.Answer(MustBuild, mrCancel);
            w.MainMenu_DebugSingleStep->trigger();
        }
        Dialogs.Answer(MustBuild, asks ? mrYes : mrOk);
        run([&] {
            EXPECT_EQ(w.LastBuild.Messages.Errors, 0);
            w.MainMenu_DebugPause->trigger();
        });
        run([&] { w.MainMenu_DebugPause->trigger(); }); // shows no message
        ExpectAllSaid();
    }

    w.Pages.OpenFileInPage(Write("readme.txt"));
    Type("No source\n");
    run([&] { w.MainMenu_DebugPause->trigger(); });
    w.Pages.OpenFileInPage("main.asm");
    Type("; the old program is wanted\n");
    Dialogs.Answer(MustBuild, mrNo);
    run([&] { w.MainMenu_DebugPause->trigger(); });
    EXPECT_FALSE(w.Pages.GetEditor()->IsModified());
    ExpectAllSaid();
}

// For example, saving a source file pauses the program, and then asks whether to rebuild it.
TEST_F(DebugWindow, BoardStopsBeforeTheUserAnswersAQuestion) {
    ConnectBoard("Corvo01");
    OpenAndBuild("RunningLight");
    Run(Window->MainMenu_DebugGo, [this] {
        EXPECT_FALSE(FalxDLLIsBreak());
        Window->Target->Pause();
        EXPECT_TRUE(QTest::qWaitFor(FalxDLLIsBreak));
    });
}

TEST_F(DebugWindow, ExitIsConfirmedAfterWaitingCommand) {
    OpenAndBuild("RunningLight");
    Run(Window->MainMenu_DebugGo, [this] {
        Window->MainMenu_BuildBuildAndDebugRun->trigger(); // waits until the program has stopped
        EXPECT_FALSE(Window->close());
        ExpectAllSaid();
        QTimer::singleShot(30, qApp, [this] {
            EXPECT_TRUE(TargetState.IsInRun()) << "the program must run again";
            Dialogs.Answer("Exit", mrNo);
            Window->MainMenu_DebugPause->trigger();
        });
    });
    EXPECT_TRUE(Window->isVisible());
    ExpectAllSaid();
}

TEST_F(DebugWindow, DialogsDelayWarningAboutMissingSource) {
    OpenAndBuild("RunningLight");
    for (int i = 0; i < 3; ++i)
        Window->MainMenu_DebugSingleStep->trigger();
    Window->Pages.GetEditor()->GotoLine(LineOf("movlw   1")); // the program does not return to this line
    Run(Window->MainMenu_DebugRunToCursor, [this] {
        TTimer *warning = Window->Timer_SearchSourceCode;
        warning->stop(); // closing the next dialog must start the timer again
        QDialog(Window.get()).open();
        EXPECT_TRUE(warning->isActive());
        warning->SetInterval(1);
        const auto wait = [] { // the test answers questions without opening a window, so open one here
            QDialog question;
            question.open();
            QTest::qWait(50);
        };
        const auto hooks = std::exchange(QuestionHooks, {wait, {}});
        Dialogs.Answer("Exit", mrNo);
        EXPECT_FALSE(Window->close());
        ExpectAllSaid();
        QuestionHooks = hooks;
        Dialogs.Answer("Can not find the next source code", mrOk); // ends the run
    });
    ExpectAllSaid();
}

TEST_F(DebugWindow, AutomaticStepsStartLikeOtherRuns) {
    OpenAndBuild("RunningLight");
    g_iDebugTimerInterval = 1;
    Run(Window->MainMenu_DebugGo, [this] { Window->MainMenu_DebugAutoSingleStep->trigger(); });
    EXPECT_TRUE(QTest::qWaitFor([] { return TargetState.LastCommand == dsSingleStep; }));
    Window->MainMenu_DebugPause->trigger();
    Build();
    Window->MainMenu_DebugAutoSingleStep->trigger();
    Window->MainMenu_DebugPause->trigger();
    QTest::qWait(20);
    EXPECT_EQ(TargetState.LastCommand, dsStopped) << "no step may start after Pause";
    Type("; edited\n");
    Dialogs.Answer(MustBuild, mrCancel);
    Window->MainMenu_DebugAutoStepOver->trigger();
    ExpectAllSaid(); // the question must appear immediately, because the user has chosen the command
    g_iDebugTimerInterval = 500;
}

TEST_F(DebugWindow, AutomaticStepsEndAtBreakpoint) {
    constexpr int limit = 60000; // ms, for machines that are slow or busy
    ASSERT_TRUE(QTest::qWaitForWindowActive(Window.get(), limit));
    OpenAndBuild("DigitCounter");
    ClickMargin(*Window->Pages.GetEditor(), LineOf("call    count"));
    g_iDebugTimerInterval = 1;
    Window->MainMenu_DebugAutoStepOver->trigger();
    ASSERT_TRUE(QTest::qWaitFor([&] { return Here() == "call count"; }, limit));
    QTest::qWait(20);
    EXPECT_EQ(Here(), "call count");
    Window->MainMenu_DebugAutoSingleStep->trigger();
    ASSERT_TRUE(QTest::qWaitFor([&] { return Here() == "movlw 10"; }, limit));
    const auto expectNoMoreSteps = [this] {
        const QString here = Here();
        QTest::qWait(20);
        EXPECT_EQ(Here(), here);
    };
    {
        QDialog dialog(Window.get());
        dialog.open();
        expectNoMoreSteps();
    }
    Window->MainMenu_DebugPause->trigger();
    expectNoMoreSteps();
    g_iDebugTimerInterval = 500;
}

TEST_F(DebugWindow, StopDoesNotInterruptTyping) {
    OpenSample("RunningLight");
    TEditor &page = *Window->Pages.GetEditor();
    page.selectAll();
    page.replaceSelectedText(".code\n.org 0\nstart: clrf 0x20\nwait: btfss 0x20,0\n goto wait\n nop\n"
                             " goto start\n.end\n");
    Build();
    ClickMargin(page, LineOf("nop"));
    Window->MainMenu_FileNewFile->trigger();
    TEditor &notes = *Window->Pages.GetEditor();
    ASSERT_NE(&notes, &page);

    g_iDebugTimerInterval = 1;
    for (const Qt::Key key : {Qt::Key_X, Qt::Key_Tab, Qt::Key_Backspace}) {
        // The program waits until this byte is 1, so it cannot reach the breakpoint before the first key.
        Window->Target->Active().WriteMemory(TMemorySpace::FPlane, 0x20, 0);
        QTimer keys;
        QObject::connect(&keys, &QTimer::timeout, &notes, [&] {
            QTest::keyClick(&notes, key);
            Window->Target->Active().WriteMemory(TMemorySpace::FPlane, 0x20, 1);
        });
        keys.start(1);
        Window->MainMenu_DebugGo->trigger();
        EXPECT_EQ(Window->Pages.GetEditor(), &notes) << key;
        Window->MainMenu_DebugAutoSingleStep->trigger();
        QTest::qWait(50);
        EXPECT_EQ(Window->Pages.GetEditor(), &notes) << key << " during automatic steps";
        Window->StopStepTimers();
        Window->Pages.TimeSinceTyping.invalidate();
    }
    Window->Target->Active().WriteMemory(TMemorySpace::FPlane, 0x20, 0);
    Run(Window->MainMenu_DebugGo, [&] {
        Window->PopupMenu_MainMenu_Edit->popup({}); // its commands must still apply to this page
        Window->Target->Active().WriteMemory(TMemorySpace::FPlane, 0x20, 1);
    });
    EXPECT_EQ(Window->Pages.GetEditor(), &notes);
    Window->PopupMenu_MainMenu_Edit->close();
    g_iDebugTimerInterval = 500;
    Window->MainMenu_DebugPause->trigger();
    EXPECT_EQ(Window->Pages.GetEditor(), &page);

    Window->PageControl_Edit->setCurrentWidget(&notes);
    Run(Window->MainMenu_DebugFreeRun, [&] {
        Window->MainMenu_DebugSingleStep->trigger();
        Window->MainMenu_DebugPause->trigger(); // before the step can start
    });
    EXPECT_EQ(Window->Pages.GetEditor(), &page);
}

TEST_F(DebugWindow, RunReportsWhyItCannotStart) {
    ASSERT_TRUE(QTest::qWaitForWindowActive(Window.get()));
    OpenAndBuild("DigitCounter");
    const auto said = [&](const char *text, QAction *command) {
        Dialogs.Answer(text, mrOk);
        command->trigger();
        ExpectAllSaid();
    };
    Window->MainMenu_DebugDebugWithListFile->trigger();
    said("does not support list mode", Window->MainMenu_DebugRunToCursor);
    Window->MainMenu_DebugDebugWithListFile->trigger(); // the second click selects the other item
    EXPECT_TRUE(Window->MainMenu_DebugDebugWithSourceFile->isChecked());

    Window->Current.Chip->BreakPoint = 1;
    ClickMargin(*Window->Pages.GetEditor(), LineOf("clrf    digit"));
    Window->Current.Chip->BreakPoint = 0;
    said("The Break Point Counter Is Over Max Break Point. : 0", Window->MainMenu_DebugGo);
    Window->Current.Chip->BreakPoint = 8;

    Press(Qt::Key_F6);
    Window->LastBuild.CodeSize = 1;
    said("The PC Is Over Code Size, Reset ICE!", Window->MainMenu_DebugStepOver);
    EXPECT_EQ(Here(), "clrf digit");

    Type("        ret\n");
    Window->MainMenu_BuildBuild->trigger();
    Window->Target->m_bStackWarningDeclined = true; // the answer to an earlier overflow
    g_iDebugTimerInterval = 1;
    for (QAction *command :
         {Window->MainMenu_DebugGo, Window->MainMenu_DebugStepOver, Window->MainMenu_DebugAutoSingleStep}) {
        Dialogs.Answer("Stack UnderFlow or OverFlow!!", mrNo);
        command->trigger();
        EXPECT_TRUE(QTest::qWaitFor([this] { return Dialogs.Finished(); }))
            << "the program is stuck, but no question appeared";
    }
    EXPECT_FALSE(Window->Timer_AutoSingleStep->Enabled());
    g_iDebugTimerInterval = 500;
    Dialogs.Answer("Stack UnderFlow or OverFlow!!", mrYes);
    Window->MainMenu_DebugGo->trigger();
    EXPECT_EQ(Output().last(), "Device Reset Success !");
    Window->Current.Project->m_StackWarnMsg = 0;
    Window->MainMenu_DebugGo->trigger();
    EXPECT_TRUE(Output().last().contains("Occurred Break"));
    ExpectAllSaid();

    Window->PopupMenu_PageControl_Edit_CloseAll->trigger();
    said("There Is No Opened Editor!", Window->MainMenu_DebugRunToCursor);
}

TEST_F(DebugWindow, MissingBoardIsReported) {
    OpenAndBuild("RunningLight");
    Window->MainMenu_DebugSingleStep->trigger();
    Window->MainMenu_DebugPause->trigger();
    const QLabel &status = *Window->StatusBar_Edit_Panels[spDebugStatus];
    EXPECT_EQ(status.text(), "Pause");
    Window->UseSoftwareEmulator->trigger();
    EXPECT_EQ(status.text(), "");
    Dialogs.Answer(MustBuild, mrOk);
    Window->MainMenu_DebugGo->trigger();
    EXPECT_TRUE(Output().contains("No Device, Return ..."));
    EXPECT_FALSE(TargetState.HasProgram());
    ExpectAllSaid();
}

TEST_F(DebugWindow, LcdEditorIsNotifiedOfRuns) {
    enum { Start = 1, End, Memory };
    QList<int> received;
    TProgramWindowServer editor({}, "LCD Editor", [&](unsigned message, auto, auto &) {
        const int notice = int(message - ProgramMessage::User);
        if (notice <= Memory) received << notice; // higher numbers are about the chip and the project
    });
    Window->MainMenu_ViewLCDEditor->setChecked(true);
    OpenAndBuild("DigitCounter");
    const auto expect = [&](const QList<int> &messages) {
        EXPECT_TRUE(QTest::qWaitFor([&] { return received.size() >= messages.size(); }));
        EXPECT_EQ(std::exchange(received, {}), messages);
    };
    expect({Memory, End, Memory, End}); // after the reset and after the download
    Run(Window->MainMenu_DebugGo, [&] { Press(Qt::Key_F4); });
    expect({Start, Memory, End});
    TSharedStruct<_ShareData> block("shareFPlaneRameData");
    EXPECT_EQ(block.Read(), Window->Target->Active().ReadMemory(TMemorySpace::FPlane).left(256));
}
