#include "platform/controls/SynEdit.h"

#include "platform/Files.h"
#include "platform/controls/SynCompletionProposal.h"
#include "platform/controls/SynCppSyn.h"
#include "platform/controls/SynGeneralSyn.h"
#include "tests/Printers.h"

#include <QAction>
#include <QApplication>
#include <QClipboard>
#include <QDialog>
#include <QListWidget>
#include <QMainWindow>
#include <QPainter>
#include <QTemporaryDir>
#include <QTest>

#include <random>

static void PrintTo(const TBufferCoord &position, std::ostream *out) {
    *out << position.Line << ":" << position.Char;
}

namespace {

// Records what the editor reports to its plug-ins: "+2,1" if one line was inserted as line 2, and
// "-2,1 key 46" if this line was deleted, and GetKeyValue() was 46 at that time.
struct TLog : TSynEditPlugin {
    using TSynEditPlugin::TSynEditPlugin;
    void LinesInserted(int first, int count) override { Lines += QString("+%1,%2 ").arg(first).arg(count); }
    void LinesDeleted(int first, int count) override {
        Lines += QString("-%1,%2 key %3 ").arg(first).arg(count).arg(int(qint8(GetKeyValue())));
    }
    void AfterPaint(QPainter &, const QRect &, int first, int last) override {
        Painted = QString("%1-%2").arg(first).arg(last);
    }
    QString Take() { return std::exchange(Lines, {}).trimmed(); }
    QString Lines, Painted;
};

struct TEditorTest : testing::Test {
    TEditorTest() {
        Editor.resize(600, 400);
        Editor.SetText("one\ntwo\nthree\nfour\nfive");
        Editor.show();
        Editor.setFocus();
    }
    void Press(Qt::Key key, const QString &text = {}, Qt::KeyboardModifiers modifiers = {}) {
        QTest::sendKeyEvent(QTest::Click, &Editor, key, text, modifiers);
    }
    void Select(TBufferCoord from, TBufferCoord to) {
        Editor.setSelection(from.Line - 1, from.Char - 1, to.Line - 1, to.Char - 1);
    }
    // Replaces all hits from the caret on, and returns their number.
    qsizetype Replace(const QString &text, const QString &replacement, TSynSearchOptions options = {}) {
        const QList<TSynHit> hits = Editor.FindHits(text, options | ssoReplaceAll);
        Editor.ReplaceHits(hits, replacement);
        return hits.size();
    }
    TSynEdit Editor;
    TLog Log{&Editor};
};
using SynEdit = TEditorTest;

} // namespace

TEST_F(SynEdit, SavedFileIsIdenticalToLoadedFile) {
    QTemporaryDir folder;
    QString path = folder.filePath("mixed.asm");
    for (const char *content :
         {"a\r\nb\nc\rd", "\r\n\n", "", "no end", "\xEF\xBB\xBF\xEF\xBB\xBFmark\r\n", "caf\xE9\r\n\xFF\n"}) {
        ASSERT_TRUE(WriteFile(path, content));
        Editor.SetText({});
        ASSERT_TRUE(Editor.LoadFromFile(path));
        EXPECT_FALSE(Editor.isUndoAvailable());
        ASSERT_TRUE(Editor.SaveToFile(path));
        EXPECT_EQ(*ReadFile(path), QByteArray(content));
    }
    EXPECT_FALSE(Editor.LoadFromFile(folder.filePath("none")));
    EXPECT_EQ(Log.Take(), "") << "loading is not an edit";
}

// Only the lines that differ may be replaced, because replaced lines lose their breakpoints.
TEST_F(SynEdit, ReloadEditsOnlyLinesThatDiffer) {
    QTemporaryDir folder;
    const QString path = folder.filePath("a.asm");
    QStringList moved;
    QObject::connect(&Editor, &TSynEdit::LinesMoved, &Editor, [&](const TLineChange &change) {
        moved << QString::asprintf("%+d:%d", change.Count, change.First);
    });
    const struct {
        QByteArray Old, New;
        const char *Lines, *Undone; // the line changes of the reload, and of undo, as "count:first line"
        int Caret;                  // the caret's line after the reload; it was on line 3 before
    } cases[] = {
        {"a\nb\nc\n", "x\na\nb\ny\nz\nc\n", "+2:3 +1:1", "-1:1 -2:3", 6},
        {"a\nb\nc\nd\ne\n", "a\nB\ne\n", "-2:3", "+2:3", 3},
        {"ret\na\nret\nb\nret\n", "ret\nret\na\nb\nret\nret\n", "+1:5 -1:3 +1:2", "-1:2 +1:3 -1:5", 4},
        {"a\nb\nc\n", "new\r\na\r\nb\nc\r\n", "+1:1", "-1:1", 4},
        {"a\r\nb\rc\nd", "a\nb\r\nc\rnew\rd", "+1:4", "-1:4", 3},
        {"a\r\rx", "b\nc\r\n\nx", "-1:2 +2:2", "-2:2 +1:2", 4},
        {"a\nb\nend", "a\nb\nfin\nmore\n", "+1:4 +1:4", "-1:4 -1:4", 3},
        {"a\nb\nc", "", "-1:2 -1:2", "+1:2 +1:2", 1},
        // The "call" line must not be replaced, because it may have a breakpoint.
        {"call\n\nret\n", "\ncall\nret\n", "-1:2 +1:1", "-1:1 +1:2", 3},
    };
    for (const auto &c : cases) {
        Editor.SetText({});
        ASSERT_TRUE(WriteFile(path, c.Old) && Editor.LoadFromFile(path));
        Editor.SetCaretXY({1, 3});
        moved.clear();
        ASSERT_TRUE(WriteFile(path, c.New) && Editor.LoadFromFile(path));
        EXPECT_EQ(Editor.Text().toUtf8(), c.New);
        EXPECT_FALSE(Editor.isModified());
        EXPECT_EQ(moved.join(' '), c.Lines) << c.New.toStdString();
        EXPECT_EQ(Editor.CaretY(), c.Caret) << c.New.toStdString();
        moved.clear();
        Editor.undo();
        EXPECT_EQ(Editor.Text().toUtf8(), c.Old);
        EXPECT_TRUE(Editor.isModified());
        EXPECT_EQ(moved.join(' '), c.Undone) << c.New.toStdString();
    }
}

// A new line gets the line ending of the first line. All other line endings are kept. If the encoding does
// not support a new character, the encoding changes to UTF-8.
TEST_F(SynEdit, EditKeepsOtherLineEndsOfFile) {
    QTemporaryDir folder;
    QString path = folder.filePath("mixed.asm");
    ASSERT_TRUE(WriteFile(path, "a\r\nb\n\xE9"));
    ASSERT_TRUE(Editor.LoadFromFile(path));
    Press(Qt::Key_End);
    Press(Qt::Key_Return, "\r");
    ASSERT_TRUE(Editor.SaveToFile(path));
    EXPECT_EQ(*ReadFile(path), "a\r\n\r\nb\n\xE9");
    Editor.SetSelText(QString::fromUtf8("中"));
    EXPECT_FALSE(Editor.SaveToFile(folder.filePath("missing/mixed.asm")));
    EXPECT_FALSE(Editor.FitsEncoding()) << "a failed save changes the encoding";
    ASSERT_TRUE(Editor.SaveToFile(path));
    EXPECT_EQ(*ReadFile(path), "a\r\n中\r\nb\né");
}

TEST_F(SynEdit, CaretPositionsStartAtOne) {
    Editor.SetText("one\n\tzwölf x\nend");
    Editor.SetCaretXY({7, 2});
    EXPECT_EQ(Editor.CaretXY(), (TBufferCoord{7, 2}));
    Editor.SetSelText("!");
    EXPECT_EQ(Editor.LineText(2), "\tzwölf! x");
    for (auto [asked, got] : {std::pair(TBufferCoord{99, 2}, TBufferCoord{10, 2}),
                              {{2, 99}, {4, 3}},
                              {{0, 0}, {1, 1}},
                              {{-5, 3}, {1, 3}}}) {
        Editor.SetCaretXY(asked);
        EXPECT_EQ(Editor.CaretXY(), got);
    }
}

TEST_F(SynEdit, UpAndDownStayInColumnAfterJump) {
    Press(Qt::Key_End);
    Editor.SetCaretXY({2, 2});
    Press(Qt::Key_Down);
    EXPECT_EQ(Editor.CaretXY(), (TBufferCoord{2, 3}));
    Editor.Search("thr", ssoEntireScope);
    Press(Qt::Key_Down);
    EXPECT_EQ(Editor.CaretXY(), (TBufferCoord{4, 4}));
}

TEST_F(SynEdit, ReturnAndShiftTabChangeIndentation) {
    struct {
        const char *Text;
        TBufferCoord Caret;
        Qt::Key Key;
        const char *Result;
        TBufferCoord After;
    } cases[] = {
        {"    a\nb:", {1, 2}, Qt::Key_Return, "    a\n\nb:", {1, 3}},
        {"    a\n  b", {2, 2}, Qt::Key_Return, "    a\n\n  b", {2, 3}},
        {"    a\n  b", {3, 2}, Qt::Key_Return, "    a\n\n  b", {3, 3}},
        {"    ab", {6, 1}, Qt::Key_Return, "    a\n    b", {5, 2}},
        {"    a", {6, 1}, Qt::Key_Return, "    a\n    ", {5, 2}},
        {"            a", {13, 1}, Qt::Key_Backtab, "        a", {9, 1}},
        {"                a", {17, 1}, Qt::Key_Backtab, "        a", {9, 1}},
        {"\t\ta", {3, 1}, Qt::Key_Backtab, "\ta", {2, 1}},
        {"ab    c", {7, 1}, Qt::Key_Backtab, "abc", {3, 1}},
        {"abc", {3, 1}, Qt::Key_Backtab, "abc", {3, 1}},
        {"a", {1, 1}, Qt::Key_Backtab, "a", {1, 1}},
    };
    for (const auto &c : cases) {
        Editor.SetText(c.Text);
        Editor.SetCaretXY(c.Caret);
        Press(c.Key, c.Key == Qt::Key_Return ? "\r" : "",
              c.Key == Qt::Key_Return ? Qt::NoModifier : Qt::ShiftModifier);
        EXPECT_EQ(Editor.Text(), c.Result) << c.Text;
        EXPECT_EQ(Editor.CaretXY(), c.After) << c.Text;
    }
}

TEST_F(SynEdit, PlugInsReceiveKeyAndChangedLines) {
    auto steps = [&](auto... actions) {
        (actions(), ...);
        return Log.Take();
    };
    auto select = [&](TBufferCoord from, TBufferCoord to) { return [=, this] { Select(from, to); }; };
    auto caret = [&](int x, int y) { return [=, this] { Editor.SetCaretXY({x, y}); }; };
    auto key = [&](Qt::Key key, QString text = {}, Qt::KeyboardModifiers modifiers = {}) {
        return [=, this] { Press(key, text, modifiers); };
    };
    auto del = key(Qt::Key_Delete, "\x7F"), backspace = key(Qt::Key_Backspace, "\b");

    // No selection has been deleted yet, so no key is known.
    EXPECT_EQ(steps(caret(4, 1), del), "-2,1 key 0");
    EXPECT_EQ(steps(caret(4, 1), key(Qt::Key_Return, "\r")), "+2,1");
    EXPECT_EQ(steps(caret(1, 3), key(Qt::Key_Return, "\r")), "+3,1") << "the whole line moves down";
    EXPECT_EQ(steps(select({2, 1}, {3, 1}), del), "-1,0 key 46");
    EXPECT_EQ(steps(select({1, 2}, {1, 4}), backspace), "-2,2 key 8");
    EXPECT_EQ(steps(select({2, 1}, {2, 2}), key(Qt::Key_X, "x")), "-1,1 key 120");
    EXPECT_EQ(steps(select({1, 1}, {2, 1}), key(Qt::Key_Period, ".")), "-1,0 key 46");
    EXPECT_EQ(steps(select({1, 1}, {2, 1}), key(Qt::Key_X, "\x18", Qt::ControlModifier)), "-1,0 key 88");
    EXPECT_EQ(steps(select({1, 1}, {2, 1}), key(Qt::Key_unknown, "丮")), "-1,0 key -28")
        << "U+4E2E is not the Delete key";
    EXPECT_EQ(steps([&] { Editor.SetText("a\nb\nc"); }), "");
    // If undo removes an insertion, this is reported as a deleted selection.
    EXPECT_EQ(steps([&] { Editor.SetSelText("x\ny\n"); }, [&] { Editor.undo(); }), "+1,2 -1,2 key -28");
    // If a column is deleted, only the key is reported to the plug-ins.
    EXPECT_EQ(steps(caret(1, 1), key(Qt::Key_Down, {}, Qt::AltModifier | Qt::ShiftModifier),
                    key(Qt::Key_Right, {}, Qt::AltModifier | Qt::ShiftModifier), del),
              "");
    EXPECT_EQ(int(Log.GetKeyValue()), 46);
    EXPECT_EQ(Editor.Text(), "\n\nc");
}

TEST_F(SynEdit, ChangedIsEmittedOncePerCommand) {
    int changes = 0;
    QObject::connect(&Editor, &TSynEdit::Changed, &Editor, [&] { ++changes; });
    Editor.SetText("a b\na b\na b");
    EXPECT_EQ(changes, 0);
    EXPECT_EQ(Replace("a", "xy", ssoEntireScope), 3);
    EXPECT_EQ(changes, 1);
    Editor.undo();
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(Editor.Text(), "a b\na b\na b") << "one undo step restores all replaced texts";
    Editor.insert("z"); // this function of QsciScintilla must emit Changed(), too
    EXPECT_EQ(changes, 3);
}

TEST_F(SynEdit, FullWordIncludesMembers) {
    Editor.SetText("  x = p->val + s.a[3];\ny = a-(bb)\na > b\na>b\n变量.x = é¿\n");
    struct {
        int Char, Line;
        const char *Word;
    } cases[] = {{11, 1, "p->val"}, {10, 1, "val"},   {9, 1, ""},  {16, 1, "s.a"}, {18, 1, "a"},
                 {20, 1, "3"},      {19, 1, "s.a"},   {4, 1, "x"}, {9, 2, "bb"},   {3, 3, ""},
                 {2, 4, "a"},       {1, 5, "变量.x"}, {8, 5, "é"}, {1, 6, ""},     {1, 99, ""}};
    for (auto &c : cases)
        EXPECT_EQ(Editor.GetFullWordAtRowCol({c.Char, c.Line}), c.Word) << c.Line << ":" << c.Char;
}

TEST_F(SynEdit, SearchAndReplaceFollowOptions) {
    Editor.SetText("Key key\nkeyboard key\nend");
    auto find = [&](const char *text, TSynSearchOptions options) {
        const bool found = Editor.Search(text, options);
        return QString("%1 %2:%3").arg(found).arg(Editor.CaretY()).arg(Editor.CaretX());
    };
    EXPECT_EQ(find("key", {}), "1 1:4");
    EXPECT_EQ(find("key", ssoMatchCase), "1 1:8");
    EXPECT_EQ(find("key", ssoWholeWord), "1 2:13") << "keyboard contains the text, but is another word";
    EXPECT_EQ(find("key", {}), "0 2:13");
    EXPECT_EQ(find("key", ssoEntireScope), "1 1:4");
    EXPECT_EQ(find("key", ssoBackwards | ssoEntireScope), "1 2:10") << "the caret is before the hit";
    EXPECT_EQ(find("key", ssoBackwards), "1 2:1");
    EXPECT_EQ(find("", ssoEntireScope), "0 2:1");
    Select({1, 2}, {13, 2});
    EXPECT_EQ(find("Key", ssoSelectedOnly | ssoEntireScope), "1 2:4");

    Editor.SetCaretXY({2, 1});
    EXPECT_EQ(Replace("key", "keykey"), 3) << "only hits after the caret, and each of them once";
    EXPECT_EQ(Editor.Text(), "Key keykey\nkeykeyboard keykey\nend");
    Select({4, 3}, {1, 3}); // selected upwards, so that the caret is before the text
    EXPECT_EQ(Replace("end", "end"), 1);
    EXPECT_EQ(Replace("key", "", ssoBackwards | ssoEntireScope), 7);
    EXPECT_EQ(Editor.Text(), " \nboard \nend");
    for (const TSynSearchOptions direction : {TSynSearchOptions(), TSynSearchOptions(ssoBackwards)}) {
        Editor.SetText("a a a\na a a");
        Editor.SetCaretXY({3, 1});
        for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Right})
            Press(key, {}, Qt::AltModifier | Qt::ShiftModifier);
        Replace("a", "bab", ssoSelectedOnly | ssoEntireScope | direction);
        Press(Qt::Key_X, "x");
        EXPECT_EQ(Editor.Text(), direction ? "a xbab a\na bab a" : "a bab a\na babx a")
            << "only in the column";
    }
    Editor.setReadOnly(true);
    Replace("a", "x", ssoEntireScope);
    EXPECT_EQ(Editor.Text(), "a xbab a\na bab a");
}

TEST_F(SynEdit, MenuShortcutsTakePrecedence) {
    QMainWindow window;
    auto *editor = new TSynEdit;
    window.setCentralWidget(editor);
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    editor->setFocus();
    int undone = 0;
    QAction action;
    action.setShortcut(QKeySequence("Ctrl+Z"));
    QObject::connect(&action, &QAction::triggered, [&] { ++undone; });
    window.addAction(&action);
    QTest::keyClicks(editor, "ab");
    QTest::keyClick(editor, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(undone, 1);
    EXPECT_EQ(editor->Text(), "ab");
    window.removeAction(&action); // no menu uses the key any longer, so the editor handles it
    QTest::keyClick(editor, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(editor->Text(), "");
    for (const Qt::KeyboardModifier modifier : {Qt::ControlModifier, Qt::AltModifier})
        for (const Qt::Key key : {Qt::Key_J, Qt::Key_0, Qt::Key_Plus})
            QTest::sendKeyEvent(QTest::Click, editor, key, QChar(int(key)), modifier);
    EXPECT_EQ(editor->Text(), "");
}

TEST_F(SynEdit, PixelsMapToCharactersAndGutterLines) {
    Editor.SetText("ab\tc\nlong line");
    QPoint c = Editor.RowColumnToPixels({4, 1}) + QPoint(2, 2);
    EXPECT_EQ(Editor.PixelsToRowColumn(c), (TBufferCoord{4, 1}));
    EXPECT_GT(Editor.PixelsToRowColumn(c + QPoint(60, 0)).Char, 4) << "beyond the end of the line";
    int line = 0;
    QObject::connect(&Editor, &TSynEdit::GutterClicked, &Editor, [&](int clicked) { line = clicked; });
    QTest::mouseClick(Editor.viewport(), Qt::LeftButton, {}, {5, Editor.LineHeight() + 3});
    EXPECT_EQ(line, 2);
    EXPECT_EQ(Editor.CaretY(), 1);
    line = 0;
    QTest::mouseClick(Editor.viewport(), Qt::LeftButton, {}, {5, 3 * Editor.LineHeight() + 3});
    EXPECT_EQ(line, 0) << "a click below the text belongs to no line";

    EXPECT_FALSE(Editor.IsMouseEnter());
    QEnterEvent enter(c, c, c);
    QApplication::sendEvent(&Editor, &enter);
    EXPECT_TRUE(Editor.IsMouseEnter());
    QEvent leave(QEvent::Leave);
    QApplication::sendEvent(&Editor, &leave);
    EXPECT_FALSE(Editor.IsMouseEnter());
}

TEST_F(SynEdit, AltSelectsAColumnAndTypingFillsIt) {
    auto mouse = [&](QEvent::Type type, TBufferCoord position, Qt::MouseButtons held) {
        QPointF point = Editor.RowColumnToPixels(position) + QPoint(1, 2);
        QMouseEvent event(type, point, point, type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton, held,
                          Qt::AltModifier);
        QApplication::sendEvent(Editor.viewport(), &event);
    };
    mouse(QEvent::MouseButtonPress, {2, 1}, Qt::LeftButton);
    mouse(QEvent::MouseMove, {3, 3}, Qt::LeftButton);
    mouse(QEvent::MouseButtonRelease, {3, 3}, {});
    Press(Qt::Key_X, "x");
    EXPECT_EQ(Editor.Text(), "oxe\ntxo\ntxree\nfour\nfive");
    Editor.undo();
    EXPECT_EQ(Editor.Text(), "one\ntwo\nthree\nfour\nfive");
}

// The caret moves if the program stops at a breakpoint.
TEST_F(SynEdit, MouseSelectionEndsWhenDialogOpensOrCaretMoves) {
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Editor));
    for (const bool opensDialog : {false, true}) {
        QTest::mousePress(Editor.viewport(), Qt::LeftButton, {}, Editor.RowColumnToPixels({2, 1}));
        QDialog dialog;
        if (opensDialog) {
            dialog.open();
            ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
        } else {
            Editor.SetCaretXY({1, 2});
        }
        QTest::mouseRelease(Editor.viewport(), Qt::LeftButton, {}, Editor.RowColumnToPixels({1, 4}));
        EXPECT_EQ(Editor.selectedText(), "") << opensDialog;
    }
}

TEST_F(SynEdit, ColumnPasteRepeatsWordsButNotLines) {
    const struct {
        const char *Clipboard, *Text;
    } cases[] = {{"x", "xone\nxtwo\nxthree"}, {"x\ny\n", "x\ny\none\ntwo\nthree"}};
    for (const auto &[clipboard, text] : cases)
        for (const bool isKey : {false, true}) {
            Editor.SetText("one\ntwo\nthree");
            Editor.SetCaretXY({1, 1});
            for (int row = 0; row < 2; ++row)
                Press(Qt::Key_Down, {}, Qt::AltModifier | Qt::ShiftModifier);
            QApplication::clipboard()->setText(clipboard);
            isKey ? Press(Qt::Key_Insert, {}, Qt::ShiftModifier) : Editor.paste();
            EXPECT_EQ(Editor.Text(), text) << isKey;
        }
}

TEST_F(SynEdit, SelectedTextIgnoresEmptySelection) {
    Editor.SendScintilla(TSynEdit::SCI_SETSELECTION, 0, 3);
    Editor.SendScintilla(TSynEdit::SCI_ADDSELECTION, 5, 5); // an empty selection, which is now the main one
    EXPECT_EQ(Editor.selectedText(), "one");
}

TEST_F(SynEdit, UndoRemovesOneWord) {
    Editor.SetText("");
    for (QChar c : QString("one two"))
        Press(Qt::Key_unknown, c);
    Press(Qt::Key_Return, "\r");
    for (const char *text : {"one two", "one", ""}) {
        Editor.undo();
        EXPECT_EQ(Editor.Text(), text);
    }
}

TEST_F(SynEdit, TextTypedWhileComposingIsKept) {
    const auto compose = [&](const QString &letters, const QString &word) {
        QInputMethodEvent event(letters, {});
        event.setCommitString(word);
        QApplication::sendEvent(&Editor, &event);
    };
    Editor.SetText({});
    compose("ni hao", {});
    Press(Qt::Key_Return, "\r");
    Press(Qt::Key_L, "L");
    compose("deng", {});
    QApplication::clipboard()->setText("ED");
    Editor.paste();
    compose({}, "灯");
    EXPECT_EQ(Editor.Text(), "\nLED灯");
    compose("ni hao", {});
    Editor.undo();
    compose("ni hao", {});
    Press(Qt::Key_Backspace, "\b");
    EXPECT_EQ(Editor.Text(), "\nLED灯") << "only the composed text disappears";
    Editor.undo();
    compose({}, {});
    EXPECT_EQ(Editor.Text(), "\nLED");
}

// The caret must be visible if its position was set before the editor is shown for the first time, and it
// must stay visible if a panel opens and makes the editor smaller.
TEST_F(SynEdit, CaretStaysInView) {
    Editor.SetText(QString("x\n").repeated(1000));
    auto inView = [&] {
        QApplication::processEvents();
        QRect line(Editor.RowColumnToPixels(Editor.CaretXY()), QSize(1, Editor.LineHeight()));
        return Editor.viewport()->rect().contains(line);
    };
    TSynEdit page;
    page.SetText(Editor.Text());
    page.SetCaretXY({1, 500});
    page.resize(300, 100);
    page.show();
    QApplication::processEvents();
    EXPECT_LE(page.TopLine(), 500);
    EXPECT_GE(page.TopLine() + 100 / page.LineHeight(), 501);
    Editor.SetCaretXY({1, 500});
    Editor.SetTopLine(480);
    Editor.resize(600, 120);
    EXPECT_TRUE(inView());
    Editor.SetTopLine(1); // as if the user had scrolled the caret out of view
    Editor.resize(600, 100);
    EXPECT_FALSE(inView());
}

TEST_F(SynEdit, LineColorsOverrideCaretLineAndHighlighting) {
    TSynCppSyn syn;
    syn.KeyAttri.SetForeground(clGreen);
    Editor.SetHighlighter(&syn);
    Editor.SetText("int a;\nint b;");
    int blue = 1;
    Editor.OnSpecialLineColors = [&](int line) -> std::optional<TSynLineColors> {
        if (line == blue) return TSynLineColors{Qt::white, Qt::blue};
        return {};
    };
    auto has = [&](int line, QColor color) {
        QImage image = Editor.viewport()->grab().toImage();
        int top = (line - 1) * Editor.LineHeight(), left = Editor.RowColumnToPixels({1, line}).x();
        for (int y = top; y < top + Editor.LineHeight(); ++y)
            for (int x = left; x < left + 60; ++x)
                if (image.pixelColor(x, y) == color) return true;
        return false;
    };
    EXPECT_TRUE(has(1, Qt::blue) && has(1, Qt::white) && !has(1, ToQColor(clGreen)));
    EXPECT_TRUE(has(2, ToQColor(clGreen)) && !has(2, Qt::blue));
    blue = 2;
    Editor.Invalidate();
    EXPECT_TRUE(has(2, Qt::blue) && !has(1, Qt::blue) && has(1, ToQColor(clGreen)));
    for (int i = 0; i < 40; ++i) { // there are only 32 markers
        Editor.Invalidate();
        Editor.viewport()->grab();
    }
    EXPECT_TRUE(has(2, Qt::blue));
    Select({1, 2}, {4, 2}); // the line's white text could not be read on the background of the selection
    EXPECT_TRUE(has(2, Qt::blue) && has(2, ToQColor(clGreen)) && !has(2, Qt::white));
}

// After random edits and repaints, the colours are the same as if the whole text were highlighted again.
TEST_F(SynEdit, HighlightingIsCorrectAfterRandomEdits) {
    TSynCppSyn syn;
    Editor.SetHighlighter(&syn);
    QString text;
    for (int i = 0; i < 100; ++i)
        text += i % 7 ? "int a = 0x1F; // x\n" : "#define A \"b\"\n";
    std::mt19937 random(1);
    const char *const pieces[] = {"/*", "*/", "\n", "\"", "\\\n", "int ", "#a\\\n\n", "x"};
    for (int step = 0; step < 120; ++step) {
        if (step % 6 == 0) {
            Editor.SetText(text);
            Editor.AttributeAt({1, 100}); // highlights the whole text
        }
        int line = 1 + int(random() % 30);
        Editor.SetCaretXY({int(random() % 20), line});
        if (random() % 3) {
            Editor.SetSelText(pieces[random() % std::size(pieces)]);
        } else {
            Select(Editor.CaretXY(), {3, line + int(random() % 3)});
            Editor.removeSelectedText();
        }
        if (random() % 4 == 0) Editor.SetTopLine(int(random() % 100));
        Editor.viewport()->grab();
        if (step % 6 < 5) continue;
        std::string styles;
        int state = 0;
        for (int at = 1; at <= Editor.LineCount(); ++at) {
            std::string content = Editor.LineText(at).toStdString();
            styles.assign(content.size(), 0);
            state = syn.StyleLine(content, state, styles.data());
            for (int c = 0; c < int(content.size()); ++c)
                ASSERT_EQ(Editor.AttributeAt({c + 1, at}), syn.Attributes()[styles[size_t(c)] - 1])
                    << "step " << step << ", " << at << ":" << c + 1 << " " << content;
        }
    }
}

// Returns the kind of each token in a text, such as "Comment". Blanks are left out.
static QString Kinds(const TSynCustomHighlighter &syn, const std::string &text) {
    QStringList kinds;
    int state = 0;
    for (const QString &line : QString::fromStdString(text).split('\n')) {
        std::string content = line.toStdString(), styles(content.size(), 0);
        state = syn.StyleLine(content, state, styles.data());
        for (size_t at = 0; at < styles.size(); ++at)
            if ((at == 0 || styles[at] != styles[at - 1]) &&
                syn.Attributes()[styles[at] - 1]->Name() != "Space")
                kinds.append(syn.Attributes()[styles[at] - 1]->Name());
    }
    return kinds.join(' ');
}

TEST(SynCppSyn, SplitsLinesIntoTokens) {
    TSynCppSyn syn;
    for (auto [text, kinds] : std::initializer_list<std::pair<const char *, const char *>>{
             {"bank1 char x;", "Key Key Identifier Symbol"},
             {"bank2 FPLANE fplane bit BIT", "Identifier Key Identifier Key Identifier"},
             {"asm nop;", "Key Identifier Symbol"},
             {"  #asm // x\n nop\n#endasm", "Direc Comment Identifier Direc"},
             {"x # y", "Identifier Invalid Identifier"},
             {"#define A /* b\nc */ d \\\ne\nf", "Direc Comment Comment Direc Direc Identifier"},
             {"/* a\nb */ c", "Comment Comment Identifier"},
             {"\"a\\\"b\\\nc\" d", "String String Identifier"},
             {"\"open\nint", "String Key"},
             {"'\\'' 'a", "Char Char"},
             {"12 12uL 0x1Fu 017 0 1.5e-3f .5 1e9", "Number Number Hex Octal Number Float Float Float"},
             {"089 0x 12ab 1e", "Invalid Invalid Invalid Invalid"},
             {"089.5 a->b", "Float Identifier Symbol Identifier"},
             {"@ 变 /* 变 */", "Invalid Invalid Comment"}})
        EXPECT_EQ(Kinds(syn, text), kinds) << text;
}

TEST(SynGeneralSyn, SplitsLinesIntoTokens) {
    TSynGeneralSyn syn;
    syn.SetKeyWords({"movlw", ".export", ""});
    EXPECT_EQ(Kinds(syn, "main: MOVLW 0x2F ; \"x\""), "Identifier Symbol Key Number Comments");
    EXPECT_EQ(Kinds(syn, ".export $2F, 'a;b' $"), "Key Number Symbol String Symbol");
}

// Several editors can share a highlighter, which may be deleted before them.
TEST_F(SynEdit, HighlighterCanBeSharedAndDeletedFirst) {
    auto *syn = new TSynGeneralSyn;
    TSynEdit other;
    for (TSynEdit *editor : {&Editor, &other}) {
        editor->SetText("movlw");
        editor->SetHighlighter(syn);
    }
    syn->SetKeyWords({"movlw"});
    syn->KeyAttri.SetForeground(clFuchsia);
    syn->KeyAttri.SetStyle(fsStrikeOut);
    auto color = [](TSynEdit &editor) {
        editor.viewport()->grab();
        return editor.SendScintilla(QsciScintilla::SCI_STYLEGETFORE,
                                    editor.SendScintilla(QsciScintilla::SCI_GETSTYLEAT, 1));
    };
    for (TSynEdit *editor : {&Editor, &other})
        EXPECT_EQ(color(*editor), clFuchsia);
    delete syn;
    for (TSynEdit *editor : {&Editor, &other})
        EXPECT_NE(color(*editor), clFuchsia);
}

TEST_F(SynEdit, CompletionOpensAndInsertsItems) {
    TSynCompletionProposal proposal;
    proposal.SetItemList({"movwf", "MOVLW", "goto", ".export"});
    proposal.AddEditor(&Editor);
    Editor.SetText("");
    auto type = [&](const QString &text, int timeLimit = 5000) {
        for (QChar c : text)
            Press(Qt::Key_unknown, QString(c));
        return QTest::qWaitFor([&] { return proposal.IsOpen(); }, timeLimit);
    };
    EXPECT_TRUE(type("mo"));
    Press(Qt::Key_unknown, "v");
    Press(Qt::Key_unknown, "w");
    EXPECT_TRUE(proposal.IsOpen());
    Press(Qt::Key_Backspace);
    EXPECT_TRUE(proposal.IsOpen()) << "more items match again";
    Press(Qt::Key_unknown, "w");
    Press(Qt::Key_Tab, "\t");
    EXPECT_EQ(Editor.Text(), "movwf");
    EXPECT_FALSE(type(" xq", 150)) << "no item begins with this text";
    EXPECT_TRUE(type(" mo"));
    Editor.undo();
    EXPECT_FALSE(proposal.IsOpen()) << "undo has removed the word";
    QTimer::singleShot(50, &Editor, [&] { Editor.clearFocus(); });
    EXPECT_FALSE(type(" mo", 150)) << "the editor has lost the keyboard focus";
    Editor.setFocus();
    Editor.undo();
    EXPECT_TRUE(type(" .e"));
    Press(Qt::Key_Down);
    Press(Qt::Key_Return, "\r");
    EXPECT_EQ(Editor.Text(), "movwf xq .export");
    EXPECT_FALSE(type(" goto", 150)) << "the word is complete already";
    EXPECT_TRUE(type(" go"));
    Press(Qt::Key_Down);
    Press(Qt::Key_unknown, ";");
    EXPECT_EQ(Editor.Text(), "movwf xq .export goto goto;");

    proposal.SetItemList({"RET", "RETLW"});
    const struct {
        const char *Typed;
        Qt::Key Key;
        const char *Sign, *Text;
    } cases[] = {{"re", Qt::Key_Return, "\r", "re\n"},
                 {"re", Qt::Key_BracketRight, "]", "re]"},
                 {"re", Qt::Key_Tab, "\t", "RET"},
                 {"ret", Qt::Key_Tab, "\t", "ret     "}}; // a complete word: Tab inserts blanks
    for (const auto &[typed, key, sign, text] : cases) {
        Editor.SetText("");
        EXPECT_TRUE(type(typed));
        Press(key, sign);
        EXPECT_EQ(Editor.Text(), text);
    }
    Editor.SetText("");
    EXPECT_TRUE(type("re"));
    auto list = Editor.findChild<QListWidget *>();
    ASSERT_TRUE(list);
    QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, list->visualItemRect(list->item(1)).center());
    Press(Qt::Key_Return, "\r");
    EXPECT_EQ(Editor.Text(), "RETLW");
    // The caret also moves when the program stops at a breakpoint, or when the user presses F3 (Find Next).
    for (const bool isSearch : {false, true}) {
        Editor.SetText("; first line\n\nnop\nlast");
        Editor.SetCaretXY({1, 2});
        EXPECT_TRUE(type("re"));
        if (isSearch)
            EXPECT_TRUE(Editor.Search("last", {}));
        else
            Editor.SetCaretXY({1, 4});
        Press(Qt::Key_Tab, "\t");
        EXPECT_TRUE(Editor.Text().contains("line\nre\nnop\n")) << Editor.Text().toStdString();
    }
    Editor.SetText("\n");
    Press(Qt::Key_Down, {}, Qt::AltModifier | Qt::ShiftModifier); // selects a column
    EXPECT_TRUE(type("re"));
    Press(Qt::Key_Tab, "\t");
    EXPECT_EQ(Editor.Text(), "RET\nRET");

    proposal.RemoveEditor(&Editor);
    EXPECT_FALSE(type(" mo", 150));
    EXPECT_EQ(proposal.EditorsCount(), 0);
}
