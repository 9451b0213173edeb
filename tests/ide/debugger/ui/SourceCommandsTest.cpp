#include "ide/debugger/ui/SourceCommands.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/editor/ui/Editor.h"
#include "ide/variables/ui/VariableCommands.h"
#include "tests/ide/SampleProjectTest.h"

#include <QMenu>
#include <QTest>
#include <QToolTip>

namespace {

// Tests the editor pages of a sample project after a build.
class SourceCommands : public SampleProjectTest {
protected:
    void Open(const QString &name, const QString &source = "main.asm") {
        ASSERT_TRUE(QTest::qWaitForWindowActive(Window.get()));
        OpenSample(name);
        Main = File(source);
        Window->MainMenu_BuildBuild->trigger();
        ASSERT_EQ(Window->LastBuild.Messages.Errors, 0);
    }
    // Creates a C project with these files for the simulator, opens it and builds it.
    void BuildCProject(const QStringList &files) {
        TProjectManager project = NewProject(files, "C");
        project.m_SoftwareSimulate = true;
        ASSERT_TRUE(project.SaveToFile(File("Names.prj"), 0, 0));
        ASSERT_TRUE(QTest::qWaitForWindowActive(Window.get()));
        ASSERT_TRUE(OpenProject(File("Names.prj")));
        Window->MainMenu_BuildBuild->trigger();
        ASSERT_EQ(Window->LastBuild.Messages.Errors, 0) << Output().join('\n').toStdString();
    }
    TEditor &Page() { return *Window->Pages.OpenFileInPage(Main); }
    // Returns the texts of the lines that have a breakpoint, without comments.
    QStringList Breakpoints() {
        QStringList texts;
        for (const auto &[file, line] : Window->Debugger->GetAllBreakpoints())
            texts << Page().LineText(line).section(';', 0, 0).simplified();
        return texts;
    }
    int LineOf(const QString &text) {
        for (int line = 1; line <= Page().LineCount(); ++line)
            if (Page().LineText(line).simplified().startsWith(text)) return line;
        ADD_FAILURE() << text.toStdString();
        return 0;
    }
    // Moves the mouse to the second character of the word and returns the text of the hint.
    QString HintAt(int line, const char *word) {
        TEditor &page = Page();
        const int column = int(page.LineText(line).indexOf(word)) + 2;
        const QPoint position = page.RowColumnToPixels({column, line}) + QPoint(2, 5);
        QCursor::setPos(page.viewport()->mapToGlobal(position));
        QEnterEvent enter(position, position, position);
        QCoreApplication::sendEvent(&page, &enter);
        Window->Source->HintTimerTimer();
        return QToolTip::text();
    }

    QString Main;
};

} // namespace

TEST_F(SourceCommands, BreakpointsStayOnTheirLines) {
    Open("RunningLight");
    TEditor &page = Page();
    for (const char *text : {"call delay", "movlw PAUSE", "ret"})
        ClickMargin(page, LineOf(text));
    const QStringList set = {"call delay", "movlw PAUSE", "ret"};
    const TStopList addresses = Window->Debugger->GetBreakpointAddresses();
    EXPECT_EQ(Breakpoints(), set);
    EXPECT_EQ(addresses.size(), 3);

    const auto select = [&](int firstLine, int firstChar, int lastLine, int lastChar) {
        page.setSelection(firstLine - 1, firstChar - 1, lastLine - 1, lastChar - 1);
    };
    const int call = LineOf("call delay");
    const struct {
        const char *What;
        std::function<void()> Edit;
    } edits[] = {
        {"Enter above",
         [&] {
             page.SetCaretXY({1, 1}), QTest::keyClick(&page, Qt::Key_Return);
         }},
        {"Enter at the beginning of the line",
         [&] {
             page.SetCaretXY({1, call}), QTest::keyClick(&page, Qt::Key_Return);
         }},
        {"Enter at the end of the line",
         [&] {
             page.SetCaretXY({99, call}), QTest::keyClick(&page, Qt::Key_Return);
         }},
        {"a word of the line deleted",
         [&] { select(call, 1, call, 5), QTest::keyClick(&page, Qt::Key_Delete); }},
        {"lines above deleted", [&] { select(2, 1, 5, 1), QTest::keyClick(&page, Qt::Key_Backspace); }},
        {"the line above deleted, but not its indentation",
         [&] { select(call - 1, 9, call, 9), QTest::keyClick(&page, Qt::Key_Delete); }},
        {"Enter typed over the rest of the lines above",
         [&] { select(call - 2, 12, call, 1), QTest::keyClick(&page, Qt::Key_Return); }},
        {"joined with the line above",
         [&] {
             page.SetCaretXY({99, 1}), QTest::keyClick(&page, Qt::Key_Delete);
         }},
        {"text typed over lines above", [&] { select(2, 3, 6, 2), QTest::keyClicks(&page, "x"); }},
        {"several lines pasted",
         [&] {
             page.SetCaretXY({1, 3}), page.insert("; a\n; b\n");
         }},
        {"a line inserted, and a column selected before the undo",
         [&] {
             page.SetCaretXY({1, 1}), page.insert("; a\n");
             for (Qt::Key key : {Qt::Key_Down, Qt::Key_Right})
                 QTest::keyClick(&page, key, Qt::AltModifier | Qt::ShiftModifier);
         }},
        {"its line deleted", [&] { select(call, 1, call + 1, 1), page.removeSelectedText(); }},
        {"everything deleted", [&] { page.selectAll(), page.removeSelectedText(); }},
        {"a word replaced",
         [&] { page.ReplaceHits(page.FindHits("lamp", ssoReplaceAll | ssoEntireScope), "light"); }},
    };
    for (const auto &[what, edit] : edits) {
        edit();
        const bool isGone = QString(what).contains("deleted") && Breakpoints() != set;
        EXPECT_EQ(isGone, QString(what).contains("its line") || QString(what).contains("everything")) << what;
        EXPECT_TRUE(isGone || Window->Debugger->GetBreakpointAddresses() == addresses) << what;
        while (page.isModified())
            page.undo();
        EXPECT_EQ(Breakpoints(), set) << what << ", undone";
        EXPECT_EQ(Window->Debugger->GetBreakpointAddresses(), addresses) << what << ", undone";
    }
}

TEST_F(SourceCommands, FailedBuildDoesNotShowOldExecutableLines) {
    Open("RunningLight");
    Dialogs.Answer("Save Before You Close", mrYes);
    ASSERT_TRUE(OpenProject(File("RunningLight.prj")));
    const auto countExecutableLines = [&] {
        int count = 0;
        for (int line = 1; line <= Page().LineCount(); ++line)
            count += (Window->Debugger->LinesOf(Main)->GetLineInfos(line) & dlExecutableLine) != 0;
        return count;
    };
    Page().insert("nonsense\n");
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_GT(Window->LastBuild.Messages.Errors, 0);
    EXPECT_EQ(countExecutableLines(), 0);
    Page().undo();
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_GT(countExecutableLines(), 0);
}

TEST_F(SourceCommands, UndoRestoresBreakpointsAndBookmarks) {
    Open("RunningLight");
    TEditor &page = Page();
    page.GotoLine(LineOf("call delay"));
    page.insert("        nop\n");
    Window->MainMenu_BuildBuild->trigger();
    const auto mark = [&](const char *text, int bookmark) {
        ClickMargin(page, LineOf(text));
        page.GotoLine(LineOf(text));
        Window->PopupMenu_SetBookmark[bookmark]->trigger();
    };
    mark("nop", 0);
    const uint32_t address = Window->Debugger->GetBreakpointAddresses().at(0);
    page.undo();
    Window->Source->ShowExecutionLine(int(address), false); // the program still contains the line
    mark("ret", 1);
    EXPECT_EQ(Breakpoints(), QStringList("ret"));
    page.redo();
    EXPECT_EQ(Breakpoints(), QStringList({"nop", "ret"}));
    EXPECT_EQ(Window->Debugger->GetBreakpointAddresses().at(0), address);
    EXPECT_TRUE(Window->Debugger->LinesOf(Main)->GetLineInfos(LineOf("nop")) & dlCurrentLine);
    EXPECT_EQ(Window->PopupMenu_GotoBookmark[0]->text(), "1. main.asm: " + QString::number(LineOf("nop")));

    page.undo();
    Window->MainMenu_BuildBuild->trigger();
    page.redo();
    EXPECT_EQ(Breakpoints(), QStringList({"nop", "ret"}));
    EXPECT_EQ(Window->Debugger->GetBreakpointAddresses().size(), 1) << "the new program has no such line";
}

// The page must be reloaded before the new debug tables are loaded. Otherwise, its executable lines would
// move a second time.
TEST_F(SourceCommands, OpenListingIsReloadedAfterBuild) {
    Open("RunningLight");
    TEditor &listing = *Window->Pages.OpenFileInPage(File("DEBUGFILE/main.lst"));
    Page().insert("; typed\n");
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_TRUE(listing.Text().contains("; typed"));
}

TEST_F(SourceCommands, BreakpointsSurviveCloseAndBuild) {
    Open("RunningLight");
    ClickMargin(Page(), LineOf("call delay"));
    ClickMargin(Page(), LineOf("ret"));
    const QStringList set = {"call delay", "ret"};
    ASSERT_EQ(Breakpoints(), set);

    Page().insert("; one\n; two\n"); // these lines are not saved
    ASSERT_TRUE(Window->Pages.CloseEditor(&Page()));
    EXPECT_EQ(Breakpoints(), set) << "in the reopened page";

    Page().insert("; one\n; two\n");
    ASSERT_TRUE(Window->Current.SaveProject() && Page().SaveToFile());
    EXPECT_EQ(Breakpoints(), set);
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(Breakpoints(), set);

    const TStopList addresses = Window->Debugger->GetBreakpointAddresses();
    Page().insert("; three\noops\n");
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(Window->LastBuild.Messages.Errors, 1);
    EXPECT_EQ(Breakpoints(), set);
    EXPECT_EQ(Window->Debugger->GetBreakpointAddresses(), addresses) << "the old program is still loaded";

    Dialogs.Answer("Save Before You Close", mrYes);
    ASSERT_TRUE(OpenProject(File("RunningLight.prj")));
    EXPECT_EQ(Breakpoints(), set);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(SourceCommands, FileKeepsBreakpointsAndBookmarks) {
    Open("RunningLight");
    ClickMargin(Page(), LineOf("call delay"));
    Page().GotoLine(LineOf("ret"));
    Window->PopupMenu_SetBookmark[0]->trigger();
    const auto type = [this] {
        Page().SetCaretXY({1, 1});
        Page().insert("; one\n; two\n; three\n");
    };
    const auto expectMarks = [&](const char *after) {
        EXPECT_EQ(Breakpoints(), QStringList("call delay")) << after;
        const QString bookmark = "1. main.asm: " + QString::number(LineOf("ret"));
        EXPECT_EQ(Window->PopupMenu_GotoBookmark[0]->text(), bookmark) << after;
    };

    const int call = LineOf("call delay"), ret = LineOf("ret");
    type();
    ASSERT_TRUE(Window->Current.SaveProject());
    // The project file contains the line numbers of the saved text, because the page may never be saved.
    TProjectManager stored;
    ASSERT_TRUE(stored.LoadFromFile(Window->Current.Project->ProjectFile()));
    EXPECT_EQ(stored.m_Breakpoint, (std::vector<BreakPointWithSourceCodeFileName>{{Main, call}}));
    EXPECT_EQ(stored.m_BookmarkList.value(0), "1. main.asm: " + QString::number(ret));

    TEditor &copy = Page();
    const QString typed = copy.Text();
    Dialogs.AnswerFiles({File("copy.asm")});
    Window->MainMenu_FileSaveAs->trigger();
    expectMarks("Save As");
    EXPECT_EQ(Content("copy.asm"), typed);
    EXPECT_EQ(copy.Text(), typed);
    EXPECT_FALSE(copy.IsModified());
    copy.undo();
    EXPECT_EQ(copy.Text(), Page().Text());

    type();
    ASSERT_TRUE(Page().SaveToFile());
    Page().undo();
    Page().insert("; undo does not lead to the saved text any more\n");
    Dialogs.Answer("Save Before You Close", mrNo);
    Window->MainMenu_FileClose->trigger();
    expectMarks("a page that is closed");

    Page().setSelection(0, 0, LineOf("ret"), 0);
    Page().removeSelectedText();
    QTest::qWait(5);
    Write("main.asm", "; theirs\r\n" + Content("main.asm"));
    Dialogs.Answer("Save Before You Close", mrNo);
    Window->MainMenu_FileClose->trigger();
    expectMarks("a file that another program has written");
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(SourceCommands, ProgramMemoryShowsBreakpointsAndCurrentLine) {
    Open("DigitCounter");
    TSynEdit &memory = *Window->SynEdit_ProgramMemory;
    Window->Source->ShowExecutionLine(20, true); // the view is still hidden
    Window->PageControl_WIP->setCurrentWidget(Window->TabSheet_ProgramMemory);
    QCoreApplication::processEvents();
    const int y = memory.RowColumnToPixels({1, 21}).y();
    EXPECT_TRUE(y >= 0 && y + memory.LineHeight() <= memory.viewport()->height()) << y;
    ASSERT_TRUE(Window->Pages.CloseEditor(&Page()));
    ClickMargin(memory, 3); // address 2
    ASSERT_TRUE(Window->Pages.GetEditor());
    EXPECT_EQ(Window->Pages.GetEditor()->GetFileName(), Main) << "the source must be opened";
    EXPECT_EQ(Window->Debugger->GetBreakpointAddresses(), TStopList{2});
    EXPECT_EQ(Window->Pages.GetEditor()->CaretY(), Window->Debugger->GetAllBreakpoints()[0].Line);

    memory.setFocus();
    memory.SetCaretXY({1, 5});
    Window->MainMenu_DebugInsertRemoveBreakPoint->trigger();
    EXPECT_EQ(Window->Debugger->GetBreakpointAddresses(), (TStopList{2, 4}));
    EXPECT_TRUE(memory.hasFocus());

    ClickMargin(Page(), 2); // not executable
    Window->Source->ShowExecutionLine(5, true);
    const auto location = Window->Debugger->LocationOfAddress(5);
    EXPECT_EQ(Page().CaretY(), location.Line);
    EXPECT_EQ(memory.CaretY(), 6);
    SavePicture(*Window, "source-and-program-memory");
    Window->Source->ShowExecutionLine(4, false); // a line with a breakpoint
    SavePicture(*Window->Pages.GetEditor(), "stopped-at-a-breakpoint");
    Window->Source->ShowExecutionLine(0, false);
    EXPECT_EQ(Page().CaretY(), location.Line);

    Window->MainMenu_DebugRemoveAllBreakPoint->trigger();
    EXPECT_TRUE(Window->Debugger->GetAllBreakpoints().empty());

    CloseProject();
    EXPECT_EQ(memory.Text(), "");
    ClickMargin(memory, 1); // nothing happens
}

// Two source lines have the same address. The breakpoint is not on the line that the table lists first.
TEST_F(SourceCommands, ProgramMemoryRemovesBreakpointOnFunctionHead) {
    Open("TrafficLight", "main.c");
    ClickMargin(Page(), LineOf("void main"));
    EXPECT_EQ(Breakpoints(), QStringList("void main(void)"));
    const int address = int(Window->Debugger->GetBreakpointAddresses().at(0));
    Window->PageControl_WIP->setCurrentWidget(Window->TabSheet_ProgramMemory);
    ClickMargin(*Window->SynEdit_ProgramMemory, Window->Debugger->ProgramMemoryLineOf(address));
    EXPECT_EQ(Breakpoints(), QStringList());
}

// The IDE does not show a stored breakpoint in an included file until it opens this file.
TEST_F(SourceCommands, ProgramMemoryKeepsStoredBreakpoint) {
    Open("RunningLight");
    Write("work.inc", "        ret\n");
    Page().setSelection(LineOf("ret") - 1, 0, LineOf("ret"), 0);
    Page().replaceSelectedText(".include \"work.inc\"\n");
    const BreakPointWithSourceCodeFileName breakpoint{File("work.inc"), 1};
    ASSERT_TRUE(Window->Debugger->ToggleBreakpoint(breakpoint.File, breakpoint.Line));
    ASSERT_TRUE(Window->Current.SaveProject() && Page().SaveToFile());
    CloseProject();
    ASSERT_TRUE(OpenProject(File("RunningLight.prj")));
    Window->MainMenu_BuildBuild->trigger();
    Window->PageControl_WIP->setCurrentWidget(Window->TabSheet_ProgramMemory);
    const auto addresses = Window->Debugger->GetSCDObject().GetAddressesOfLine(breakpoint.File, 1);
    const int line = Window->Debugger->ProgramMemoryLineOf(int(*addresses.begin()));
    for (const bool isSet : {true, false}) {
        ClickMargin(*Window->SynEdit_ProgramMemory, line);
        EXPECT_EQ(std::ranges::count(Window->Debugger->GetBreakpointsToStore(), breakpoint), isSet);
        EXPECT_EQ(Window->Debugger->GetBreakpointAddresses().size(), isSet);
    }
}

TEST_F(SourceCommands, StopKeepsKeyboardFocus) {
    Open("RunningLight");
    Window->PageControl_WIP->setCurrentWidget(Window->TabSheet_ProgramMemory);
    Window->SynEdit_ProgramMemory->setFocus();
    QWidget other;
    other.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&other));
    Window->Source->ShowExecutionLine(4, true);
    EXPECT_EQ(Window->focusWidget(), Window->SynEdit_ProgramMemory);
}

TEST_F(SourceCommands, ProgramMemoryShowsListingOfSingleSource) {
    Open("RunningLight");
    Window->PageControl_WIP->setCurrentWidget(Window->TabSheet_ProgramMemory);
    Window->Source->ShowExecutionLine(4, true);
    EXPECT_TRUE(
        Window->SynEdit_ProgramMemory->LineText(Window->SynEdit_ProgramMemory->CaretY()).endsWith("delay"));
    SavePicture(*Window, "listing-in-program-memory");
}

TEST_F(SourceCommands, HintShowsValueOfCVariable) {
    Open("TrafficLight", "main.c");
    TEditor &page = Page();
    const int line = LineOf("phase = number");
    page.GotoLine(line);
    EXPECT_EQ(HintAt(line, "phase"), "") << "the program has not run yet";
    page.GotoLine(LineOf("PBD = "));
    Window->MainMenu_DebugRunToCursor->trigger();
    EXPECT_EQ(HintAt(line, "phase").left(10), "phase: [00");
    HintAt(line, "=");
    EXPECT_TRUE(QTest::qWaitFor([] { return !QToolTip::isVisible(); }));

    QMenu menu;
    menu.addAction("Undo");
    menu.popup(QCursor::pos());
    HintAt(line, "phase");
    EXPECT_FALSE(QToolTip::isVisible()) << "the hint would cover the menu";
}

TEST_F(SourceCommands, HintUsesVariableInScope) {
    Write("main.c", "extern unsigned char level;\nstatic unsigned char count;\n"
                    "void set(unsigned char count);\nvoid main(void) // begins\n{\n    unsigned char i;\n"
                    "    i = 5;\n    count = 0x11;\n    level = 0x12;\n    set(0x13);\n}\n");
    Write("other.c", "static unsigned char level;\nstatic unsigned char i; // }\n"
                     "void set(unsigned char count)\n{\n    unsigned char sum;\n    i = 0x14;\n"
                     "    sum = count;\n    level = sum;\n}\n");
    Write("lib.asm", ".data\n_level: .ds 1\ncount: .ds 1\n.end\n");
    BuildCProject({"main.c", "other.c", "lib.asm"});
    ASSERT_TRUE(Window->Debugger->ToggleBreakpoint(File("other.c"), 8));
    Window->MainMenu_DebugGo->trigger();

    const struct {
        const char *Source, *Line, *Word, *Hint;
    } cases[] = {
        {"other.c", "sum = count", "count", "count: [13 '']"},
        {"other.c", "unsigned char sum", "sum", "sum: [13 '']"},
        {"other.c", "static unsigned char i", "i;", "i: [14 '']"},
        {"other.c", "static unsigned char level", "level", "level: [00 '']"},
        {"main.c", "static unsigned char count", "count", "count: [11 '']"},
        {"main.c", "count = 0x11", "count", "count: [11 '']"},
        {"main.c", "level = 0x12", "level", "level: [ 0x12 ]"},
        {"main.c", "i = 5", "i", "i: [process not accessible]"},
        {"main.c", "unsigned char i", "i;", "i: [process not accessible]"},
    };
    for (const auto &[source, line, word, hint] : cases) {
        Main = File(source);
        Page().insertAt("\n", 0, 0); // an edit after the build
        EXPECT_EQ(HintAt(LineOf(line), word), hint) << source << ": " << line;
    }

    Main = File("other.c");
    const int line = LineOf("sum = count");
    Page().setSelection(line - 1, 10, line - 1, 15);
    Window->Variables->PopupMenu_AddToWatchClick();
    EXPECT_EQ(Window->Watch_list->item(0)->text(), "count: [13 '']") << "not the one in lib.asm";
    ASSERT_TRUE(Window->Current.SaveProject());
    CloseProject();
    ASSERT_TRUE(OpenProject(File("Names.prj")));
    Window->MainMenu_BuildBuild->trigger();
    Window->MainMenu_DebugGo->trigger();
    EXPECT_EQ(Window->Watch_list->item(0)->text(), "count: [13 '']");
}

TEST_F(SourceCommands, HintUsesCopyOfFunctionThatIsRunning) {
    Write("shared.c",
          "extern unsigned char total;\nstatic void add(unsigned char n)\n{\n    total += n;\n}\n");
    Write("other.c", "#include \"shared.c\"\nvoid other(void) { add(0x18); }\n");
    Write("main.c", "#include \"shared.c\"\nunsigned char total;\nvoid other(void);\n"
                    "void main(void) { add(0x17); other(); }\n");
    BuildCProject({"other.c", "main.c"});
    Main = File("shared.c");
    ASSERT_TRUE(Window->Debugger->ToggleBreakpoint(Main, 4));
    for (const char *hint : {"n: [17 '']", "n: [18 '']"}) {
        Window->MainMenu_DebugGo->trigger();
        EXPECT_EQ(HintAt(4, "n;"), hint);
    }
}

TEST_F(SourceCommands, HintOnDeclarationUsesItsBlock) {
    Write("main.c", "unsigned char a;\nunsigned char old(unsigned char a)\n{\n    return a;\n}\n"
                    "void main(void)\n{\n#define END \\\r\n}\n    unsigned char z; // outer\n    {\n"
                    "        unsigned char z; // inner\n        z = 0x15;\n        a = z;\n    }\n"
                    "    z = 0x16;\n    a = old(z);\n    for (;;);\n}\n\r\r\r");
    BuildCProject({"main.c"});
    Main = File("main.c");
    ASSERT_TRUE(Window->Debugger->ToggleBreakpoint(Main, LineOf("for (;;)")));
    Window->MainMenu_DebugGo->trigger();
    EXPECT_EQ(HintAt(LineOf("unsigned char z; // outer"), "z;"), "z: [16 '']");
    EXPECT_EQ(HintAt(LineOf("unsigned char z; // inner"), "z;"), "z: [process not accessible]");
    HintAt(Page().LineCount(), ""); // unusual line endings must not cause a crash

    Page().insertAt("old(a)\nunsigned char a; // parameter\n//", 1, 14);
    EXPECT_EQ(HintAt(LineOf("unsigned char a; // parameter"), "a;"), "a: [process not accessible]");
    for (const char *head : {"void typed(void)", "void interrupt tick(void)@0x0C"}) {
        Page().insertAt(head + QString("\n{\n    unsigned char a; // new\n}\n"), 1, 0);
        QToolTip::hideText();
        ASSERT_TRUE(QTest::qWaitFor([] { return !QToolTip::isVisible(); }));
        HintAt(LineOf("unsigned char a; // new"), "a;");
        EXPECT_FALSE(QToolTip::isVisible()) << "the program does not contain " << head;
    }
    EXPECT_EQ(HintAt(1, "a;"), "a: [16 '']");
}

TEST_F(SourceCommands, HintShowsMemberOfStructure) {
    Open("WeatherStation", "readings.c");
    const int line = LineOf("reading->temperature.tenths");
    Page().GotoLine(line + 1);
    Window->MainMenu_DebugRunToCursor->trigger();
    const std::pair<const char *, const char *> cases[] = {
        {" tenths", "tenths: [0xFFE7]"},
        {".tenths", "reading->temperature.tenths: [0xFFE7]"},
        {">temperature", "reading->temperature.tenths: [0xFFE7]"},
    };
    for (const auto &[word, hint] : cases)
        EXPECT_EQ(HintAt(line, word), hint);
}
