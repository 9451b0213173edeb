#include "ide/debugger/DebuggerManager.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/controls/SynGeneralSyn.h"
#include "tests/ide/IdeTest.h"

#include <QTabBar>
#include <QTest>

class EditorPages : public IdeTest {
protected:
    EditorPages() { Window->show(); }
    TEditor &TypeText(const QString &text) {
        TEditor &editor = *Window->Pages.GetEditor();
        QTest::keyClicks(&editor, text);
        return editor;
    }
    QString Tab(int page) const { return Window->PageControl_Edit->tabText(page); }
    int Pages() const { return Window->PageControl_Edit->count(); }
};

TEST_F(EditorPages, SavingNewFileAsksForName) {
    Window->MainMenu_FileNewFile->trigger();
    Window->MainMenu_FileNewFile->trigger();
    TypeText("hello");
    EXPECT_EQ(Tab(0), "Unit1");
    EXPECT_EQ(Tab(1), "*Unit2");

    QString path = File("notes.txt");
    Dialogs.AnswerFiles({path});
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(path), "hello");
    EXPECT_EQ(Window->Pages.GetEditor()->GetCaption(), path);
    EXPECT_FALSE(Tab(1).startsWith('*'));
    TypeText(" you");
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(path), "hello you");

    Window->PageControl_Edit->setCurrentIndex(0);
    Dialogs.AnswerFiles({File("delay.c")});
    Window->MainMenu_FileSaveAs->trigger();
    EXPECT_TRUE(Dialogs.Filters.startsWith("source files (*.c)"))
        << "the filter decides which extension is added";
    EXPECT_EQ(Window->Settings.m_asRecentFiles[0], File("delay.c"));
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(EditorPages, FailedSaveKeepsPageAndText) {
    QString taken = Write("taken.txt", "old");
    struct TCase {
        const char *What;
        std::function<void()> Script;
    };
    for (const TCase &c : {TCase{"cancelled", [&] { Dialogs.AnswerFiles({}); }},
                           TCase{"file exists",
                                 [&] {
                                     Dialogs.AnswerFiles({taken});
                                     Dialogs.Answer("Over Write", mrNo);
                                 }},
                           TCase{"no such folder", [&] {
                                     Dialogs.AnswerFiles({File("none/x.txt")});
                                     Dialogs.Answer("Cannot write", mrOk);
                                 }}}) {
        SCOPED_TRACE(c.What);
        Window->MainMenu_FileNewFile->trigger();
        TEditor &editor = TypeText("precious");
        Dialogs.Answer("Save Before You Close", mrYes);
        c.Script();
        Window->MainMenu_FileClose->trigger();
        c.Script();
        Window->PopupMenu_PageControl_Edit_CloseAll->trigger();
        ASSERT_EQ(Pages(), 1);
        EXPECT_TRUE(editor.IsModified());
        EXPECT_EQ(editor.Text(), "precious");
        EXPECT_EQ(ReadFile(taken), "old");
        Window->Pages.CloseEditor(&editor);
    }
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(EditorPages, CloseAsksWhetherToSaveEdits) {
    QString path = Write("main.c", "int a;");
    for (auto [answer, pages, content] :
         {std::tuple(mrCancel, 1, "int a;"), {mrNo, 0, "int a;"}, {mrYes, 0, "xint a;"}}) {
        if (!Pages()) {
            ASSERT_TRUE(Window->Pages.OpenFileInPage(path));
            TypeText("x");
        } else if (!Window->Pages.GetEditor()->IsModified()) {
            TypeText("x");
        }
        Dialogs.Answer("Save Before You Close", answer);
        Window->MainMenu_FileClose->trigger();
        EXPECT_EQ(Pages(), pages);
        EXPECT_EQ(ReadFile(path), content);
    }
}

TEST_F(EditorPages, SavingKeepsEncodingAndLineEnds) {
    const QByteArray chinese = "\xD6\xD0\xCE\xC4", traditional = "\xA4\xA4\xA4\xE5";
    const struct {
        unsigned Language;
        QByteArray Content;
    } cases[] = {{1, "; " + chinese + "\r\n\tNOP\r\n"},
                 {2, "; " + traditional + "\n"},
                 {0, "a\r\nb\nc\rd\r\n"},
                 {0, "\xEF\xBB\xBF"
                     "caf\xC3\xA9\n"},
                 {0, "caf\xE9 \x81\n"},
                 {0, QByteArray("\0\xFF\xFE\r\0\n\r", 7)}};
    for (const auto &[language, content] : cases) {
        SCOPED_TRACE(content.toPercentEncoding().toStdString());
        g_iLanguage = language;
        QString path = Write("text.asm", content);
        ASSERT_TRUE(Window->Pages.OpenFileInPage(path));
        TEditor &editor = *Window->Pages.GetEditor();
        editor.SetCaretXY({100, editor.LineCount()});
        TypeText("x");
        Window->MainMenu_FileSave->trigger();
        EXPECT_EQ(ReadFile(path), content + "x");
        Window->Pages.CloseEditor(&editor);
    }
    g_iLanguage = 0;
}

TEST_F(EditorPages, OpeningFileAgainActivatesItsPage) {
    QString path = Write("Main.c", "1\n2\n3\n");
    EXPECT_TRUE(Window->Pages.OpenFileAtLine(path, 3));
    Window->MainMenu_FileNewFile->trigger();
    EXPECT_TRUE(Window->Pages.OpenFileAtLine(File("main.C"), -1));
    EXPECT_EQ(Pages(), 2);
    EXPECT_EQ(Window->Pages.GetEditor()->CaretXY(), (TBufferCoord{1, 3}));
    EXPECT_EQ(Window->StatusBar_Edit_Panels[spCaret]->text(), "3 : 1");
    ASSERT_TRUE(QFile::link(path, File("link.c")));
    EXPECT_TRUE(Window->Pages.OpenFileInPage(File("link.c")));
    EXPECT_EQ(Pages(), 2);

    Dialogs.Answer("File Not Found!", mrOk);
    EXPECT_FALSE(Window->Pages.OpenFileInPage(File("other.c")));
    ASSERT_TRUE(QFile::resize(Write("trace.txt", ""), 1ll << 29)); // too large to load
    Dialogs.Answer("Can Not Open File!", mrOk);
    EXPECT_FALSE(Window->Pages.OpenFileInPage(File("trace.txt")));
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(EditorPages, SaveAllContinuesAfterFailedPage) {
    for (const char *name : {"a.c", "b.c", "c.c"}) {
        Window->Pages.OpenFileInPage(Write(name, "old"));
        TypeText("new ");
    }
    ASSERT_TRUE(QFile::remove(File("b.c")) && QDir(Folder.path()).mkdir("b.c"));
    for (QAction *command : {Window->MainMenu_FileSaveAll, Window->PopupMenu_PageControl_Edit_CloseAll}) {
        Dialogs.Answer("Cannot write", mrOk);
        Window->SetItemEnabled(command, true);
        command->trigger();
        EXPECT_EQ(ReadFile(File("a.c")), "new old");
        EXPECT_EQ(ReadFile(File("c.c")), "new old");
        ASSERT_EQ(Pages(), 3);
        EXPECT_TRUE(Window->Pages.GetEditor(1)->IsModified());
    }
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(EditorPages, SaveAllAsksBeforeRecreatingDeletedFile) {
    const QString path = Write("main.c", "old");
    Window->Pages.OpenFileInPage(path);
    ASSERT_TRUE(QFile::remove(path));
    for (const int answer : {mrNo, mrYes}) {
        Dialogs.Answer("This file no longer exists. Do you want to create it again?", answer);
        Window->SetItemEnabled(Window->MainMenu_FileSaveAll, true);
        Window->MainMenu_FileSaveAll->trigger();
        EXPECT_EQ(QFile::exists(path), answer == mrYes);
    }
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(EditorPages, FailedSaveKeepsProjectOpen) {
    Write("main.asm", "old");
    ASSERT_TRUE(NewProject({"main.asm"}).SaveToFile(File("Small.prj"), 0, 0));
    ASSERT_TRUE(OpenProject(File("Small.prj")));
    ASSERT_TRUE(Window->Pages.OpenFileInPage("main.asm"));
    TypeText("new ");
    ASSERT_TRUE(QFile::remove(File("main.asm")) && QDir(Folder.path()).mkdir("main.asm"));
    for (QAction *command : {Window->MainMenu_FileCloseAll, Window->MainMenu_FileExit}) {
        if (command == Window->MainMenu_FileExit) {
            Dialogs.Answer("Exit the Program", mrYes);
            Dialogs.Answer("Save Before Close", mrYes);
        }
        Dialogs.Answer("Cannot write", mrOk);
        command->trigger();
        ASSERT_EQ(Pages(), 1);
        EXPECT_EQ(Window->Pages.GetEditor()->Text(), "new old");
        EXPECT_TRUE(Window->Current.Project && Window->isVisible());
    }
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(EditorPages, BreakpointsAndListsFollowMovedLines) {
    const QString source = Write("main.c", "int a;\nvoid f(void) {}\nint b;\n");
    ASSERT_TRUE(NewProject({"main.c"}, "C").SaveToFile(File("Small.prj"), 0, 0));
    ASSERT_TRUE(OpenProject(File("Small.prj")));
    TEditor &page = *Window->Pages.OpenFileInPage(source);
    page.GotoLine(3);
    Window->PopupMenu_SetBookmark[0]->trigger();
    Window->ListBox_Output->addItems({"Build", source + "(1): error", source + "(3): error"});
    auto open = [&](QListWidget &list, int row) {
        list.setCurrentRow(row);
        emit list.itemDoubleClicked(list.item(row));
        return page.CaretY();
    };
    page.SetCaretXY({99, 1});
    page.insert("\n\n\n");
    EXPECT_EQ(open(*Window->ListBox_Output, 1), 1);
    EXPECT_EQ(open(*Window->ListBox_Output, 2), 6);
    EXPECT_EQ(open(*Window->ListBox_FunctionList, 0), 5);
    EXPECT_EQ(Window->PopupMenu_GotoBookmark[0]->text(), "1. main.c: 6");
    page.undo();
    EXPECT_EQ(open(*Window->ListBox_Output, 2), 3);
    Window->PopupMenu_GotoBookmark[0]->trigger();
    EXPECT_EQ(page.CaretY(), 3);

    // Lists, bookmarks and breakpoints also follow their lines when an external change is reloaded. Undo
    // restores the breakpoint on the typed line.
    const auto breakpoints = [&] {
        QList<int> lines;
        for (const auto &[file, line] : Window->Debugger->GetAllBreakpoints())
            lines << line;
        return lines;
    };
    page.SetCaretXY({1, 1});
    page.insert("typed\n");
    for (const int line : {1, 4})
        ASSERT_TRUE(Window->Debugger->ToggleBreakpoint(source, line));
    Write("main.c", "int a;\nint c;\nint d;\nvoid f(void) {}\n// new\nint b;\nvoid g(void) {}\n");
    ASSERT_TRUE(Window->Pages.Reload(page));
    EXPECT_EQ(open(*Window->ListBox_Output, 2), 6);
    EXPECT_EQ(open(*Window->ListBox_FunctionList, 1), 7);
    EXPECT_EQ(Window->PopupMenu_GotoBookmark[0]->text(), "1. main.c: 6");
    EXPECT_EQ(breakpoints(), QList<int>({6}));
    page.undo();
    EXPECT_EQ(open(*Window->ListBox_Output, 2), 4);
    EXPECT_EQ(breakpoints(), QList<int>({1, 4}));
}

TEST_F(EditorPages, LanguageChangeReloadsSources) {
    const QByteArray chinese = "; \xD6\xD0\n"; // too short for the code page to be detected
    TEditor &typed = *Window->Pages.OpenFileInPage(Write("typed.asm", chinese));
    TypeText("x");
    TEditor &plain = *Window->Pages.OpenFileInPage(Write("plain.asm"));
    TypeText("x");
    Window->MainMenu_FileSave->trigger();
    TEditor &page = *Window->Pages.OpenFileInPage(Write("main.asm", chinese));
    Window->MainMenu_ToolsLanguageSimplifiedChinese->trigger();
    EXPECT_TRUE(plain.CanUndo());
    EXPECT_TRUE(typed.Text().startsWith("x; Ö"));
    EXPECT_EQ(page.Text(), u"; 中\n"_qs);
    Window->Pages.GetEditor()->insert(u"中"_qs);
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(File("main.asm")), "\xD6\xD0" + chinese);

    Window->PageControl_Edit->setCurrentWidget(&typed);
    Window->Pages.GetEditor()->insert(u"中"_qs);
    Dialogs.Answer(u"保存为 UTF-8"_qs, mrNo);
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(File("typed.asm")), chinese);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
    Window->MainMenu_ToolsLanguageEnglish->trigger();
}

TEST_F(EditorPages, SavingAsksBeforeLosingFileContent) {
    const QString path = Write("main.c", "caf\xE9 ");
    TEditor &editor = *Window->Pages.OpenFileInPage(path);
    editor.insert(QString::fromUtf8("Ω"));
    Dialogs.Answer("does not support. Save it as UTF-8?", mrNo);
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(path), "caf\xE9 ");

    Write("main.c", "theirs"); // another program has changed the file
    Dialogs.Answer("Over Write", mrNo);
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(path), "theirs");
    EXPECT_TRUE(editor.IsModified());

    Dialogs.Answer("Over Write", mrYes);
    Dialogs.Answer("does not support. Save it as UTF-8?", mrYes);
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(path), "Ωcafé ");

    const QByteArray half("\xFF\xFE\x00\xD8x\0", 6); // invalid UTF-16: begins with half a surrogate pair
    Window->Pages.OpenFileInPage(Write("half.c", half));
    TypeText("y");
    Dialogs.Answer("does not support. Save it as UTF-8?", mrNo);
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(File("half.c")), half);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

// The user has refused to reload the changed file, so the old text only exists in the page.
TEST_F(EditorPages, ClosingAsksToSaveTextOfChangedFile) {
    QString path = Write("main.c", "mine");
    TEditor *editor = Window->Pages.OpenFileInPage(path);
    Write("main.c", "theirs");
    editor->KeepText();
    Dialogs.Answer("Save Before You Close", mrYes);
    Dialogs.Answer("Over Write", mrYes);
    Window->MainMenu_FileClose->trigger();
    EXPECT_EQ(ReadFile(path), "mine");
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(EditorPages, ClosingAsksToSaveTextOfDeletedFile) {
    QString path = Write("main.c", "mine");
    TEditor *editor = Window->Pages.OpenFileInPage(path);
    ASSERT_TRUE(QFile::remove(path));
    Window->activateWindow();
    ASSERT_TRUE(QTest::qWaitFor([&] { return Tab(0).startsWith('*'); }));

    Window->MainMenu_FileNewFile->trigger();
    TypeText("other");
    Dialogs.AnswerFiles({path});
    Dialogs.Answer("has unsaved changes in another page", mrOk);
    Window->MainMenu_FileSave->trigger();
    EXPECT_FALSE(QFile::exists(path));

    Window->PageControl_Edit->setCurrentWidget(editor);
    Dialogs.Answer("Save Before You Close", mrYes);
    Window->MainMenu_FileClose->trigger();
    EXPECT_EQ(ReadFile(path), "mine");
    EXPECT_EQ(Pages(), 1);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(EditorPages, TabsAndWindowMenuActivatePages) {
    for (const char *name : {"a.c", "b&b.c", "c.c"})
        Window->Pages.OpenFileInPage(Write(name, "int x;"));
    QTabBar &tabs = *Window->PageControl_Edit->tabBar();
    auto middle = [&](int tab) { return tabs.tabRect(tab).center(); };
    QTest::mouseClick(&tabs, Qt::RightButton, {}, middle(1));
    EXPECT_EQ(Window->PageControl_Edit->currentIndex(), 1);
    SavePicture(*Window, "Pages");

    Window->MainMenu_Window->menu()->popup({});
    SavePicture(*Window->MainMenu_Window->menu(), "WindowMenu");
    QList<QAction *> pages = Window->MainMenu_Window->menu()->actions();
    ASSERT_EQ(pages.size(), 3);
    EXPECT_TRUE(pages[1]->isChecked());
    pages[2]->trigger();
    EXPECT_EQ(Window->PageControl_Edit->currentIndex(), 2);
    Window->TreeView_Project->setFocus();
    pages[2]->trigger(); // moves the focus from the panel to the page
    Window->MainMenu_Window->menu()->close();
    EXPECT_EQ(Window->focusWidget(), Window->Pages.GetEditor());

    QTest::keyClick(Window->Pages.GetEditor(), Qt::Key_Tab, Qt::ControlModifier);
    EXPECT_EQ(Window->PageControl_Edit->currentIndex(), 0);
    QTest::mouseClick(&tabs, Qt::MiddleButton, {}, middle(1));
    EXPECT_EQ(Pages(), 2);
    EXPECT_EQ(Window->Pages.GetEditor()->Text(), "int x;");
}

TEST_F(EditorPages, RecentFilesSurviveRestart) {
    QString path = Write("main.c", "int x;");
    Window->Pages.OpenFileInPage(path);
    Window->MainMenu_FileSave->trigger();
    Window->PopupMenu_PageControl_Edit_CloseAll->trigger();
    EXPECT_EQ(Pages(), 0);
    Stop();
    Start();
    Window->show();
    QList<QAction *> files = Window->MainMenu_FileRecentFile->menu()->actions();
    ASSERT_EQ(files.size(), 1);
    files[0]->trigger();
    EXPECT_EQ(Window->Pages.GetEditor()->GetFileName(), path);
}

TEST_F(EditorPages, SaveAsContinuesWithNewFile) {
    Window->Pages.OpenFileInPage(Write("main.c", "int x;"));
    QString path = Write("other.inc", "old");
    Dialogs.AnswerFiles({path});
    Dialogs.Answer("Over Write", mrNo);
    Window->MainMenu_FileSaveAs->trigger();
    EXPECT_EQ(ReadFile(path), "old");
    Dialogs.AnswerFiles({path});
    Dialogs.Answer("Over Write", mrYes);
    Window->MainMenu_FileSaveAs->trigger();
    EXPECT_EQ(ReadFile(path), "int x;");
    EXPECT_EQ(Window->Pages.GetEditor()->GetFileName(), path);
    EXPECT_EQ(Window->Pages.GetEditor()->Highlighter(), Window->SynGeneralSyn_mainWindow);
    EXPECT_EQ(ReadFile(File("main.c")), "int x;");

    // Saving must not lead to two pages for one file, because each could overwrite the other's edits.
    TypeText("changed ");
    Window->Pages.OpenFileInPage(File("main.c"));
    Dialogs.AnswerFiles({path});
    Dialogs.Answer("Over Write", mrYes);
    Dialogs.Answer("has unsaved changes in another page", mrOk);
    Window->MainMenu_FileSaveAs->trigger();
    EXPECT_EQ(ReadFile(path), "int x;");
    EXPECT_EQ(Pages(), 2);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(EditorPages, MenuItemsFollowActivePage) {
    auto enabled = [&](std::initializer_list<QAction *> items) {
        QString states;
        for (QAction *item : items)
            states += item->isEnabled() ? '1' : '0';
        return states;
    };
    TForm_MainWindow &w = *Window;
    auto states = [&] {
        return enabled({w.MainMenu_FileSave, w.MainMenu_FileClose, w.MainMenu_FileSaveAll,
                        w.MainMenu_EditUndo, w.MainMenu_EditCopy, w.MainMenu_EditFind,
                        w.MainMenu_EditFindInProject});
    };
    EXPECT_EQ(states(), "0000000");
    w.MainMenu_FileNewFile->trigger();
    EXPECT_EQ(states(), "1100010");
    TypeText("x").SelectAll();
    QTest::qWait(1); // the editor does not report the selection until it is painted
    EXPECT_EQ(states(), "1101110");
    w.Pages.CloseEditor(0);
    EXPECT_EQ(states(), "0000000");
}

TEST_F(EditorPages, ProjectPagesPauseProgramAndReplacePlaceholders) {
    const QString source = Write("main.asm", "one\ntwo\nthree\n");
    ASSERT_TRUE(NewProject({"main.asm"}).SaveToFile(File("Small.prj"), 0, 0));
    Dialogs.AnswerFiles({File("Small.prj")});
    Window->MainMenu_FileOpenProject->trigger();
    ASSERT_TRUE(Window->Current.Project);

    // A double click on an output line opens the source file.
    Window->ListBox_Output->addItems({"Build", source + "(2): error"});
    Window->ListBox_Output->setCurrentRow(1);
    emit Window->ListBox_Output->itemDoubleClicked(Window->ListBox_Output->item(1));
    EXPECT_EQ(Tab(0), "main.asm");
    EXPECT_EQ(Window->Pages.GetEditor()->CaretY(), 2);
    EXPECT_TRUE(Window->Pages.IsSource(*Window->Pages.GetEditor()));

    // Saving a source file pauses the running program, but only once.
    TargetState.BeginRun();
    TargetState.LastCommand = dsGo;
    TypeText("x");
    Dialogs.Answer("must pause the debug process", mrOk);
    Dialogs.Answer("Must Be Rebuild", mrNo);
    Window->MainMenu_FileSave->trigger();
    for (int i = 0; i < 2; ++i) { // no more messages, because the program is paused already
        TypeText("y");
        Window->MainMenu_FileSave->trigger();
    }
    TargetState.EndRun();
    EXPECT_EQ(ReadFile(source), "one\nxyytwo\nthree\n");

    // When the user names a new file of the project, its empty placeholder "Unit2" is deleted. The user's own
    // file "Unit1" is not a placeholder.
    Write("Unit1", "the user's");
    EXPECT_EQ(Window->Pages.GetNewUnitName(), "2");
    TEditor *unit = Window->Pages.NewPage(File("Unit2"));
    ASSERT_TRUE(unit->CreatePlaceholder());
    Window->Current.Project->AddFile("Unit2");
    Dialogs.AnswerFiles({source});
    Dialogs.Answer("Over Write", mrYes);
    Dialogs.Answer("File Existed In Project!", mrOk);
    Window->MainMenu_FileSave->trigger();
    for (const auto &[name, refusal] :
         {std::pair("extra.c", "not allowed"), {"-x.asm", "choose another name"}}) {
        Dialogs.AnswerFiles({File(name)});
        Dialogs.Answer(refusal, mrOk);
        Window->MainMenu_FileSave->trigger();
        EXPECT_FALSE(QFile::exists(File(name)));
    }
    EXPECT_TRUE(unit->IsNeverSaved());
    Dialogs.AnswerFiles({File("second.asm")});
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(Tab(1), "second.asm");
    EXPECT_FALSE(QFile::exists(File("Unit2")));
    EXPECT_EQ(ReadFile(File("Unit1")), "the user's");
    EXPECT_EQ(Window->Current.Project->m_AsmFiles, (QStringList{"main.asm", "second.asm"}));
    EXPECT_TRUE(Window->Current.Project->m_OtherFiles.isEmpty());
    EXPECT_TRUE(ReadFile(File("Small.prj"))->contains("second.asm"));
    SavePicture(*Window, "ProjectPages");

    ASSERT_TRUE(Window->Pages.NewPage(File("Unit3"))->CreatePlaceholder());
    Write("Unit3", "theirs");
    Dialogs.AnswerFiles({File("third.asm")});
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(File("Unit3")), "theirs");
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}
