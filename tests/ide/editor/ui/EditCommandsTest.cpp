#include "ide/editor/ui/EditCommands.h"
#include "ide/editor/ui/BookmarkCommands.h"
#include "ide/editor/ui/CodeCompletion.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FileCommands.h"
#include "ide/editor/ui/FindAndReplaceWindow.h"
#include "ide/editor/ui/FindWindow.h"
#include "ide/editor/ui/FunctionCommands.h"
#include "ide/editor/ui/GotoWindow.h"
#include "ide/editor/ui/SearchCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/ui/ConfirmWindow.h"
#include "platform/Files.h"
#include "platform/controls/SynCompletionProposal.h"
#include "tests/ide/IdeTest.h"

#include <QApplication>
#include <QCheckBox>
#include <QClipboard>
#include <QLineEdit>
#include <QRadioButton>
#include <QTest>
#include <QTextDocumentFragment>

namespace {

class EditCommands : public IdeTest {
protected:
    EditCommands() { Window->show(); }

    void OpenCProject(const QStringList &files) {
        Window->Current.Project = std::make_unique<TProjectManager>(NewProject(files, "C"));
    }
    TEditor &Open(const QString &name, const QByteArray &content) {
        return *Window->Pages.OpenFileInPage(Write(name, content));
    }
    // When the next window of the class TForm opens, "act" operates it and returns its result.
    template <class TForm> void AnswerWindow(std::function<int(TForm &)> act) {
        Dialogs.OnForm(TForm::staticMetaObject.className(),
                       [act](QObject &form) { return act(static_cast<TForm &>(form)); });
    }
    // Returns the line, the column and the selected text, for example "3:14 COUNT".
    static QString CaretAndSelection(const TEditor &editor) {
        return QString("%1:%2 %3").arg(editor.CaretY()).arg(editor.CaretX()).arg(editor.GetSelText());
    }
};

TEST_F(EditCommands, ClipboardKeysActOnFocusedList) {
    ASSERT_TRUE(QTest::qWaitForWindowActive(Window.get()));
    TEditor &page = Open("a.txt", "one two");
    page.setSelection(0, 0, 0, 3);
    Window->UpdateMenuState();
    Window->ShowOutputLine("Done ...");
    Window->SynEdit_ProgramMemory->SetText("0000 nop");
    Window->SynEdit_ProgramMemory->selectAll();
    for (const auto &[control, text] : {std::pair<QWidget *, QString>{Window->ListBox_Output, "Done ..."},
                                        {Window->SynEdit_ProgramMemory, "0000 nop"}}) {
        control->setFocus();
        QTest::keyClick(control, Qt::Key_C, Qt::ControlModifier);
        EXPECT_EQ(QApplication::clipboard()->text(), text);
        for (const Qt::Key key : {Qt::Key_V, Qt::Key_A, Qt::Key_X})
            QTest::keyClick(control, key, Qt::ControlModifier);
        EXPECT_EQ(page.Text(), "one two");
    }
}

TEST_F(EditCommands, EditMenuChangesTextAndSelection) {
    TEditor &page = Open("a.txt", "one two");
    page.setSelection(0, 0, 0, 4);
    const struct {
        QAction *Item;
        const char *Text, *Selected;
    } steps[] = {
        {Window->MainMenu_EditCopy, "one two", "one "},
        {Window->MainMenu_EditDelete, "two", ""},
        {Window->MainMenu_EditUndo, "one two", ""},
        {Window->MainMenu_EditRedo, "two", ""},
        {Window->MainMenu_EditPaste, "one two", ""},
        {Window->MainMenu_EditSelectAll, "one two", "one two"},
        {Window->MainMenu_EditCut, "", ""},
        {Window->MainMenu_EditPaste, "one two", ""},
    };
    for (const auto &[item, text, selected] : steps) {
        Window->UpdateMenuState();
        item->trigger();
        EXPECT_EQ(page.Text(), text) << item->objectName().toStdString();
        EXPECT_EQ(page.GetSelText(), selected) << item->objectName().toStdString();
    }
}

TEST_F(EditCommands, FindWrapsAroundAndReportsMissingText) {
    TEditor &page = Open("a.asm", "inc count\n\ncounter COUNT\n");
    page.SetCaretXY({6, 1});
    AnswerWindow<TForm_FindWindow>([](TForm_FindWindow &form) {
        EXPECT_EQ(form.ComboBox_FindTextToFind->currentText(), "count"); // the word at the caret
        EXPECT_EQ(form.ComboBox_FindInProjectTextToFind->currentText(), "count");
        form.CheckBox_FindMatchWholeWord->setChecked(true);
        return mrOk;
    });
    Window->MainMenu_EditFind->trigger();
    EXPECT_EQ(CaretAndSelection(page), "3:14 COUNT");
    Window->MainMenu_EditFindNext->trigger();
    EXPECT_EQ(CaretAndSelection(page), "1:10 count");
    Window->MainMenu_EditFindPrevious->trigger();
    EXPECT_EQ(CaretAndSelection(page), "3:9 COUNT");

    Form_FindWindow->ComboBox_FindTextToFind->setEditText("nowhere");
    Dialogs.Answer("End Of File", mrOk);
    Window->MainMenu_EditFindNext->trigger();
    Dialogs.Answer("Begin Of File", mrOk);
    Window->MainMenu_EditFindPrevious->trigger();
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

// Each letter in Steps is a button that the user presses: n is Find Next, r is Replace, R is Replace All.
// Each letter in Answers is the answer to a question: y is Yes, n is No, a is All, c is Cancel. End is true
// if the search reaches the end of the text and shows a message.
TEST_F(EditCommands, ReplaceContinuesAfterNewText) {
    static const struct {
        const char *Text, *Find, *Replace, *Steps, *Answers, *Result;
        bool EntireScope = false, Backward = false, End = true;
    } Cases[] = {
        {"a a a", "a", "aa", "nrrr", "", "aa aa aa", true},
        {"a a a", "a", "aa", "nrrr", "", "aa aa aa", true, true},
        {"a a a", "a", "ba", "nnr", "", "a ba a", true, false, false},
        {"A a", "a", "b", "rrr", "", "b b"}, // the window opens with the selected hit as the text to find
        {"a a a", "a", "aa", "R", "", "aa aa aa", true, false, false},
        {"a a a", "a", "b", "nnR", "", "b b b", true, false, false},
        {"a a a a", "a", "b", "R", "yna", "b a b b"},
        {"a a a a", "a", "ab", "R", "ya", "ab ab ab ab", true, true},
        {"a a a", "a", "b", "R", "yc", "b a a", false, false, false},
        {"a a", "a", "b", "R", "yn", "b a"},
        {"x", "a", "b", "R", "", "x", false, false, false},
        {"灯ä Ä", "Ä", "äö", "R", "", "灯äö äö", true, false, false},
    };
    TEditor &page = Open("a.txt", "");
    for (auto &c : Cases) {
        page.SetText(c.Text);
        page.SetCaretXY({c.Backward ? 99 : 1, 1});
        const QString steps = c.Steps;
        for (int i = 0; i < steps.size(); ++i)
            AnswerWindow<TForm_FindAndReplaceWindow>(
                [&c, i, step = steps[i]](TForm_FindAndReplaceWindow &form) {
                    if (i == 0) form.ComboBox_FindAndReplaceTextToFind->setEditText(c.Find);
                    form.Edit_FindAndReplaceTextToReplace->setText(c.Replace);
                    form.CheckBox_FindAndReplacePromptOnReplace->setChecked(*c.Answers != 0);
                    (c.EntireScope ? form.RadioButton_FindAndReplaceEntireScope
                                   : form.RadioButton_FindAndReplaceFromCursor)
                        ->setChecked(true);
                    (c.Backward ? form.RadioButton_FindAndReplaceBackward
                                : form.RadioButton_FindAndReplaceForward)
                        ->setChecked(true);
                    return int(step == 'n' ? form.FindNext : step == 'r' ? form.Replace : form.ReplaceAll);
                });
        for (QChar answer : QString(c.Answers))
            Dialogs.Answer("' ?", answer == 'y'   ? mrYes
                                  : answer == 'n' ? mrNo
                                  : answer == 'a' ? mrAll
                                                  : mrCancel);
        if (c.End)
            Dialogs.Answer(c.Backward ? "Begin Of File" : "End Of File", mrOk);
        else if (!steps.contains('R'))
            AnswerWindow<TForm_FindAndReplaceWindow>([](auto &) { return mrCancel; });
        Window->MainMenu_EditFindAndReplace->trigger();
        EXPECT_EQ(page.Text(), c.Result) << c.Steps << c.Answers;
        EXPECT_TRUE(!c.End || !page.CanCopy()) << "the next key press would replace the selected text";
        EXPECT_TRUE(Dialogs.Finished()) << c.Result << Dialogs.Unforeseen.join('|').toStdString();
    }
}

TEST_F(EditCommands, ReplaceAllStaysInSelection) {
    TEditor &page = Open("a.txt", "");
    for (const bool backward : {false, true})
        for (const QList<int> &answers : {QList<int>{}, {mrYes, mrYes}, {mrNo, mrAll}, {mrAll}}) {
            page.SetText("a a a a");
            page.setSelection(0, 2, 0, 5);
            AnswerWindow<TForm_FindAndReplaceWindow>([&](TForm_FindAndReplaceWindow &form) {
                form.ComboBox_FindAndReplaceTextToFind->setEditText("a");
                form.Edit_FindAndReplaceTextToReplace->setText("bab");
                form.RadioButton_FindAndReplaceSelectedText->setChecked(true);
                form.RadioButton_FindAndReplaceBackward->setChecked(backward);
                form.CheckBox_FindAndReplacePromptOnReplace->setChecked(!answers.isEmpty());
                return int(form.ReplaceAll);
            });
            for (const int answer : answers)
                Dialogs.Answer("' ?", answer);
            if (!answers.isEmpty()) Dialogs.Answer(backward ? "Begin Of File" : "End Of File", mrOk);
            Window->MainMenu_EditFindAndReplace->trigger();
            const char *const text = !answers.startsWith(mrNo) ? "a bab bab a"
                                     : backward                ? "a bab a a"
                                                               : "a a bab a";
            EXPECT_EQ(page.Text(), text);
            EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
        }
}

TEST_F(EditCommands, ReplaceAllInSelectionNeedsSelection) {
    TEditor &page = Open("a.txt", "a a");
    AnswerWindow<TForm_FindAndReplaceWindow>([](TForm_FindAndReplaceWindow &form) {
        form.ComboBox_FindAndReplaceTextToFind->setEditText("a");
        form.Edit_FindAndReplaceTextToReplace->setText("b");
        form.RadioButton_FindAndReplaceSelectedText->setChecked(true);
        return int(form.ReplaceAll);
    });
    Dialogs.Answer("End Of File", mrOk);
    Window->MainMenu_EditFindAndReplace->trigger();
    EXPECT_EQ(page.Text(), "a a");
}

TEST_F(EditCommands, ReplaceAllWithPromptRespectsColumnsAndCaret) {
    TEditor &page = Open("a.txt", "");
    for (const bool column : {true, false}) {
        page.SetText("aaa\naaa\naaa");
        page.SendScintilla(column ? TEditor::SCI_SETRECTANGULARSELECTIONANCHOR : TEditor::SCI_SETANCHOR, 10);
        page.SendScintilla(column ? TEditor::SCI_SETRECTANGULARSELECTIONCARET : TEditor::SCI_SETCURRENTPOS,
                           1);
        AnswerWindow<TForm_FindAndReplaceWindow>([&](TForm_FindAndReplaceWindow &form) {
            form.ComboBox_FindAndReplaceTextToFind->setEditText("a");
            form.Edit_FindAndReplaceTextToReplace->setText("bab");
            (column ? form.RadioButton_FindAndReplaceSelectedText : form.RadioButton_FindAndReplaceGolbal)
                ->setChecked(true);
            form.RadioButton_FindAndReplaceFromCursor->setChecked(true);
            form.CheckBox_FindAndReplacePromptOnReplace->setChecked(true);
            return int(form.ReplaceAll);
        });
        for (const int answer : {mrNo, mrAll})
            Dialogs.Answer("' ?", answer);
        Dialogs.Answer("End Of File", mrOk);
        Window->MainMenu_EditFindAndReplace->trigger();
        EXPECT_EQ(page.Text(), column ? "aaa\nababa\nababa" : "aabab\nbabbabbab\nbabbabbab");
        EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
    }
}

TEST_F(EditCommands, GoToAcceptsOnlyLineNumbers) {
    TEditor &page = Open("a.txt", QByteArray("line\n").repeated(20));
    for (const char *text : {"12", "12 ", "-1", "", "99999999999"}) {
        AnswerWindow<TForm_GotoWindow>([text](TForm_GotoWindow &form) {
            form.Edit_Goto->setText(text);
            return mrOk;
        });
        if (QString(text) != "12") Dialogs.Answer("Please Keyin A Number.", mrOk);
        Window->MainMenu_EditGoTo->trigger();
        EXPECT_EQ(CaretAndSelection(page), "12:1 ") << text;
    }
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(EditCommands, SearchResultsOpenTheirSourceLines) {
    OpenCProject({"main.c", "sub/b.c", "a.asm"});
    Write("a.asm", "\tmovwf PORTA\n");
    Write("sub/b.c", "\n\nPORTA = 1;\n");
    TEditor &page = Open("main.c", "int porta;\n");
    page.insert("// not saved yet\n"); // the search must find unsaved edits
    auto find = [this](const char *text, bool openFiles, const char *message = nullptr) {
        AnswerWindow<TForm_FindWindow>([=](TForm_FindWindow &form) {
            EXPECT_EQ(form.PageControl_FindWindow->currentWidget(), form.TabSheet_FindInProject);
            form.ComboBox_FindInProjectTextToFind->setEditText(text);
            (openFiles ? form.RadioButton_FindInProjectOpenFiles
                       : form.RadioButton_FindInProjectFilesInProject)
                ->setChecked(true);
            return mrOk;
        });
        if (message) Dialogs.Answer(message, mrOk);
        Window->MainMenu_EditFindInProject->trigger();
        QStringList rows;
        for (int i = 0; i < Window->ListBox_SearchResult->count(); ++i)
            rows << Window->ListBox_SearchResult->item(i)->text().remove(Folder.path() + "/");
        return rows;
    };
    const QStringList hits{"main.c(2): int porta;", "sub/b.c(3): PORTA = 1;", "a.asm(1): \tmovwf PORTA"};
    EXPECT_EQ(find("porta", false), hits);
    EXPECT_EQ(Window->Search->m_pSearchResultAndOutput->Items()[1].FileName, File("sub/b.c"));
    Window->ListBox_SearchResult->setCurrentRow(0);
    emit Window->ListBox_SearchResult->itemDoubleClicked(Window->ListBox_SearchResult->item(0));
    EXPECT_EQ(CaretAndSelection(page), "2:1 ");
    EXPECT_EQ(Window->PageControl_OS->currentWidget(), Window->TabSheet_SearchResult);
    SavePicture(*Window, "SearchResult");
    QListWidgetItem source("if (low < i && a > 3)");
    emit Window->ListBox_SearchResult->itemEntered(&source);
    EXPECT_EQ(QTextDocumentFragment::fromHtml(source.toolTip()).toPlainText(), source.text());

    QFile::remove(File("sub/b.c"));
    EXPECT_EQ(find("int", false, "b.c"), hits); // "b.c" is missing, so the old results stay in the list
    EXPECT_EQ(find("yet", true), QStringList("main.c(1): // not saved yet"));
    Window->MainMenu_FileNewFile->trigger();
    TEditor *unit = Window->Pages.GetEditor();
    unit->insert("new");
    EXPECT_EQ(find("new", true), QStringList("Unit1(1): new"));
    Window->PageControl_Edit->setCurrentWidget(&page);
    Window->ListBox_SearchResult->setCurrentRow(0);
    emit Window->ListBox_SearchResult->itemDoubleClicked(Window->ListBox_SearchResult->item(0));
    EXPECT_EQ(Window->Pages.GetEditor(), unit);
    auto *enter = Window->ListBox_SearchResult->findChild<QShortcut *>();
    Window->PageControl_Edit->setCurrentWidget(&page);
    Window->Panel_OS->setFloating(true);
    Window->Panel_OS->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(Window->Panel_OS));
    emit enter->activated();
    EXPECT_EQ(Window->Pages.GetEditor(), unit);
    EXPECT_TRUE(QTest::qWaitForWindowActive(Window.get())) << "the page must get the next key press";
    Window->ListBox_SearchResult->setCurrentRow(-1);
    emit enter->activated(); // does nothing, because no row is selected
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(EditCommands, FunctionListShowsFileAndLine) {
    OpenCProject({"main.c"});
    QString file = Write("main.c", "\nvoid main(void)\n{\n}\n");
    Window->Functions->RefreshFunctionList();
    ASSERT_EQ(Window->ListBox_FunctionList->count(), 1);
    EXPECT_EQ(Window->ListBox_FunctionList->item(0)->text(), "void  main(void) : " + file + " (2)");
    Window->PageControl_PFM->setCurrentWidget(Window->TabSheet_Functions);
    SavePicture(*Window, "FunctionList");
}

// A project can have hundreds of sources, and their disk may be slow.
TEST_F(EditCommands, SavingPageDoesNotReadOtherSources) {
    OpenCProject({"a.c", "b.c", "c.c"});
    Write("b.c", "void b(void)\n");
    TEditor &last = Open("c.c", "void c(void)\n");
    Window->Functions->RefreshFunctionList();
    QFile::remove(File("b.c"));
    last.insert("void f(void)\n");
    Open("a.c", "").insert("void a(void)\n");
    EXPECT_TRUE(Window->Files->SaveAllPages());
    QStringList functions;
    for (int row = 0; row < Window->ListBox_FunctionList->count(); ++row)
        functions << Window->ListBox_FunctionList->item(row)->text().section(' ', 2, 2);
    EXPECT_EQ(functions, QStringList({"a(void)", "b(void)", "f(void)", "c(void)"}));
}

TEST_F(EditCommands, FunctionListIsRightAfterDiscardedEdits) {
    OpenCProject({"a.c", "b.c"});
    TEditor &other = Open("b.c", "\n\n\n\nvoid b(void)\n");
    Window->Functions->RefreshFunctionList();
    other.insert("\n\n\n");
    Open("a.c", "").insert("void a(void)\n");
    Window->MainMenu_FileSave->trigger();
    Window->Pages.CloseEditor(&other);
    Window->ListBox_FunctionList->setCurrentRow(1);
    Window->Functions->ListBox_FunctionListDblClick();
    EXPECT_EQ(CaretAndSelection(*Window->Pages.GetEditor()), "5:1 ");
}

TEST_F(EditCommands, FunctionListIsRightAfterUndoneDeletion) {
    OpenCProject({"a.c", "b.c"});
    TEditor &page = Open("b.c", "\nvoid b(void)\n\n\n\n");
    Window->Functions->RefreshFunctionList();
    page.setSelection(0, 0, 3, 0);
    page.CutToClipboard();
    Open("a.c", "").insert("void a(void)\n");
    Window->MainMenu_FileSave->trigger();
    page.Undo();
    Window->ListBox_FunctionList->setCurrentRow(1);
    Window->Functions->ListBox_FunctionListDblClick();
    EXPECT_EQ(CaretAndSelection(*Window->Pages.GetEditor()), "2:1 ");
}

// The project lists a symbolic link, but the user has opened the file itself.
TEST_F(EditCommands, FunctionListIsRightAfterSavingLinkedFile) {
    OpenCProject({"link.c"});
    TEditor &page = Open("real.c", "void f(void)\n");
    ASSERT_TRUE(QFile::link(page.GetFileName(), File("link.c")));
    Window->Functions->RefreshFunctionList();
    page.insert("\n\n");
    Window->MainMenu_FileSave->trigger();
    Window->ListBox_FunctionList->setCurrentRow(0);
    Window->Functions->ListBox_FunctionListDblClick();
    EXPECT_EQ(CaretAndSelection(*Window->Pages.GetEditor()), "3:1 ");
}

TEST_F(EditCommands, ProjectRestoresBookmarks) {
    OpenCProject({"main.c"});
    TEditor &page = Open("main.c", QByteArray("line\n").repeated(50));
    page.GotoLine(3);
    Window->PopupMenu_SetBookmark[2]->trigger();
    page.GotoLine(9);
    Window->PopupMenu_SetBookmark[9]->trigger();
    SavePicture(*Window, "Bookmarks");
    EXPECT_EQ(Window->PopupMenu_GotoBookmark[2]->text(), "3. main.c: 3");

    // The mark must also be painted if only its own line is repainted, for example in a new colour.
    auto gutter = [&](int line) {
        return page.viewport()->grab({0, (line - 1) * page.LineHeight(), 20, page.LineHeight()}).toImage();
    };
    EXPECT_NE(gutter(3), gutter(4));
    EXPECT_EQ(gutter(3), gutter(9));

    Window->Bookmarks->SaveBookmarksToProject();
    Window->PopupMenu_ClearBookmarks->trigger();
    EXPECT_EQ(Window->PopupMenu_GotoBookmark[2]->text(), "3. --");
    Window->PopupMenu_GotoBookmark[2]->trigger();
    EXPECT_EQ(page.CaretY(), 9);

    Window->Bookmarks->LoadBookmarksFromProject();
    Window->PopupMenu_GotoBookmark[2]->trigger();
    EXPECT_EQ(page.CaretY(), 3);
    EXPECT_EQ(Window->Current.Project->m_BookmarkList.mid(8).join('|'), "9. --|10. main.c: 9");
}

TEST_F(EditCommands, ChangedFilesAreReloaded) {
    auto change = [this, now = QDateTime::currentDateTime()](const QString &name, const QByteArray &content,
                                                             int seconds) {
        QFile file(Write(name, content));
        ASSERT_TRUE(file.open(QIODevice::ReadWrite));
        file.setFileTime(now.addSecs(seconds), QFileDevice::FileModificationTime);
    };
    TEditor &listing = Open("main.lst", "old"), &generated = Open("main.as", "old"),
            &map = Open("DEBUGFILE/main.map", "old"), &source = Open("main.asm", "old");
    Window->activateWindow();
    QCoreApplication::processEvents();

    change("main.as", "new", 10);
    change("main.lst", "new", 10);
    change("DEBUGFILE/main.map", "new", 10);
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_EQ(generated.Text(), "new");
    EXPECT_EQ(listing.Text(), "new");
    EXPECT_EQ(map.Text(), "new");
    EXPECT_FALSE(listing.CanUndo()) << "a page with the old listing would never be reloaded again";
    change("main.lst", "newer", 10); // the same time as before: some disks store times in steps of 2 seconds
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_EQ(listing.Text(), "newer");

    change("main.asm", "new", 10);
    QTest::keyClick(&source, Qt::Key_X);
    source.Undo();
    Window->Edit->Timer_ReloadFileTimer(); // no question while the user is typing
    QInputMethodEvent composing("ni hao", {}), cancelled;
    QApplication::sendEvent(&source, &composing);
    Window->Pages.TimeSinceTyping.invalidate();
    Window->Edit->Timer_ReloadFileTimer(); // nor while he chooses a Chinese word
    QApplication::sendEvent(&source, &cancelled);
    Window->Pages.TimeSinceTyping.invalidate();
    QLineEdit cell(Window.get()); // the user is entering the value of a register, for example
    cell.show();
    cell.setFocus();
    Window->Edit->Timer_ReloadFileTimer();
    source.setFocus();
    Window->PopupMenu_MainMenu_Edit->popup({});
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_EQ(Dialogs.Said, QStringList());
    Window->PopupMenu_MainMenu_Edit->close();
    Dialogs.Answer("Do You Want To Update This File?", mrNo);
    Window->Edit->Timer_ReloadFileTimer();
    Window->Edit->Timer_ReloadFileTimer(); // no second question about the same change
    EXPECT_EQ(source.Text(), "old");
    source.insert("typed");
    Dialogs.Answer("Over Write Exist File?", mrNo);
    Window->MainMenu_FileSave->trigger();
    Dialogs.Answer("Do You Want To Update This File?", mrYes); // asks again, because saving was cancelled
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_EQ(source.Text(), "new");

    change("main.asm", "newer", 20);
    Dialogs.Answer("Do You Want To Update This File?", mrYes);
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_EQ(source.Text(), "newer");

    source.append("typed");
    change("main.asm", "newer", 25); // the file is written again, but with the same text
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_TRUE(source.IsModified());
    change("main.asm", "newest", 30);
    Dialogs.Answer("Do You Want To Update This File?", mrYes);
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_EQ(source.Text(), "newest");
    EXPECT_FALSE(source.IsModified());
    QTest::keyClick(&source, Qt::Key_Backspace, Qt::AltModifier); // undo the reload
    Window->Pages.TimeSinceTyping.invalidate();
    EXPECT_EQ(source.Text(), "newertyped");
    EXPECT_TRUE(source.IsModified());
    Dialogs.Answer("Over Write Exist File?", mrNo);
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(File("main.asm")), QByteArray("newest"));
    source.Redo();
    EXPECT_FALSE(source.IsModified()) << "the page has the text of the file again";
    source.insert("typed");
    Window->MainMenu_FileSave->trigger();
    source.Undo();
    Window->MainMenu_FileSave->trigger(); // no question, because the reload has not been undone
    source.Undo();
    EXPECT_EQ(source.Text(), "newertyped");
    Dialogs.Answer("Over Write Exist File?", mrNo);
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(File("main.asm")), QByteArray("newest"));
    Dialogs.Answer("Do You Want To Update This File?", mrYes);
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_EQ(source.Text(), "newest");

    generated.append("typed"); // unsaved edits must not be discarded without a question
    change("main.as", "last", 20);
    Dialogs.Answer("Do You Want To Update This File?", mrNo);
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_EQ(generated.Text(), "newtyped");
    QFile::remove(File("main.asm"));
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

TEST_F(EditCommands, GrowingFileLeavesTimeBetweenQuestions) {
    Open("log.txt", "");
    Window->activateWindow();
    QCoreApplication::processEvents();
    int questions = 0;
    for (bool isAsked = true; isAsked && questions < 10; questions += isAsked) {
        Dialogs.Answer("Do You Want To Update This File?", mrNo);
        Write("log.txt", QByteArray(questions + 1, '.'));
        isAsked = QTest::qWaitFor([this] { return Dialogs.Finished(); }, 2000);
    }
    EXPECT_LT(questions, 10);
    Window->Edit->Timer_ReloadFileTimer(); // asks the last question now
}

TEST_F(EditCommands, TimerChecksAllPagesInTurn) {
    for (int i = 0; i < 11; ++i)
        Open(QString("part%1.asm").arg(i), "old");
    Window->activateWindow();
    QCoreApplication::processEvents();
    for (const TEditor *page : Window->Pages.Editors())
        QFile::remove(page->GetFileName());
    Window->Edit->CheckLimitMs = 0;
    for (int look = 0; look < 11; ++look)
        Window->Edit->Timer_ReloadFileTimer();
    for (int i = 0; i < 11; ++i)
        EXPECT_TRUE(Window->PageControl_Edit->tabText(i).startsWith('*')) << i;
}

TEST_F(EditCommands, OneAnswerReloadsAllPagesWithoutEdits) {
    TEditor &typed = Open("typed.asm", "old"), &first = Open("a/util.asm", "old"),
            &second = Open("b/util.asm", "old");
    Window->activateWindow();
    QCoreApplication::processEvents();
    typed.append("x");
    for (const char *file : {"typed.asm", "a/util.asm", "b/util.asm"})
        Write(file, "newer");
    const QString last = QDir::toNativeSeparators(File("b/util.asm"));
    Dialogs.Answer("Do You Want To Update This File?", mrNo);
    Dialogs.Answer(last, mrNo);
    Window->Edit->Timer_ReloadFileTimer();
    Window->Edit->Timer_ReloadFileTimer();
    for (const char *file : {"a/util.asm", "b/util.asm"})
        Write(file, "new");
    Dialogs.Answer(last, mrYes);
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_EQ(typed.Text() + first.Text() + second.Text(), "oldxnewnew");
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

// A page is also empty before it loads its file. An emptied page must not be mistaken for such a new page.
TEST_F(EditCommands, EmptiedPageStillDetectsFileChange) {
    TEditor &page = Open("a.txt", "old");
    page.SelectAll();
    page.ClearSelection();
    page.insert("typed");
    page.Undo();
    page.Undo();
    EXPECT_FALSE(page.IsModified());
    page.insert("typed");
    QFile file(Write("a.txt", "of others"));
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    file.setFileTime(QDateTime::currentDateTime().addSecs(10), QFileDevice::FileModificationTime);
    Dialogs.Answer("Over Write Exist File?", mrNo);
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(ReadFile(File("a.txt")), QByteArray("of others"));
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(EditCommands, CompletionDependsOnChipAndFileType) {
    Window->Settings.m_bCodeCompletion = true;
    OpenCProject({"main.c"});
    Window->Completion->LoadCodeCompletionKeyWords();
    TEditor &assembler = Open("a.INC", ""), &c = Open("main.c", "");
    Open("a.txt", "");
    Window->Completion->AttachCodeCompletion();
    EXPECT_EQ(Window->SynCompletionProposal_ASM->EditorsCount(), 1);
    EXPECT_EQ(Window->SynCompletionProposal_ASM->Editor(0), &assembler);
    EXPECT_EQ(Window->SynCompletionProposal_C->Editor(0), &c);
    const QStringList chipWords = Window->SynCompletionProposal_ASM->ItemList();
    EXPECT_TRUE(chipWords.contains("movwf", Qt::CaseInsensitive));
    EXPECT_FALSE(chipWords.contains("while"));
    EXPECT_TRUE(Window->SynCompletionProposal_C->ItemList().contains("while"));

    Window->Current.Project->m_ChipType = "Unknown"; // a chip without a word list
    Window->Completion->LoadCodeCompletionKeyWords();
    EXPECT_EQ(Window->SynCompletionProposal_ASM->ItemList(), chipWords);
    Window->Completion->DetachCodeCompletion();
    EXPECT_EQ(Window->SynCompletionProposal_ASM->EditorsCount(), 0);
}

} // namespace
