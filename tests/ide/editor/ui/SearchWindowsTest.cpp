#include "ide/editor/ui/FindAndReplaceWindow.h"
#include "ide/editor/ui/FindWindow.h"
#include "ide/editor/ui/GotoWindow.h"
#include "ide/texts/Multilanguage.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"
#include "tests/Windows.h"

#include <QLineEdit>
#include <QPushButton>
#include <QTabWidget>
#include <QTest>

// Types a text into the control with the keyboard focus, and presses Enter.
static void TypeAndEnter(QWidget &window, const QString &text) {
    QTest::keyClicks(window.focusWidget(), text);
    QTest::keyClick(window.focusWidget(), Qt::Key_Return);
}

TEST_F(Windows, FindRemembersTheLastFourTexts) {
    TForm_FindWindow window;
    auto find = [&](const QString &text) {
        WhenOpen([&](QWidget &) { TypeAndEnter(window, text); }); // replaces the text of the last search
        EXPECT_EQ(window.ShowModal(), mrOk);
        EXPECT_EQ(window.ComboBox_FindTextToFind->currentText(), text);
    };
    for (const char *text : {"abc", "ABC", "timer", "abc", "port"})
        find(text);
    EXPECT_EQ(window.ComboBox_FindTextToFind->List(), QStringList({"port", "timer", "ABC", "abc"}));
    find("a");
    EXPECT_EQ(window.ComboBox_FindTextToFind->List(), QStringList({"a", "port", "timer", "ABC"}));
    EXPECT_EQ(window.ComboBox_FindInProjectTextToFind->List(), QStringList());
}

TEST_F(Windows, FindInProjectRemembersSeparateTexts) {
    TForm_FindWindow window;
    window.PageControl_FindWindow->setCurrentWidget(window.TabSheet_FindInProject);
    WhenOpen([&](QWidget &) { TypeAndEnter(window, "main"); });
    EXPECT_EQ(window.ShowModal(), mrOk);
    EXPECT_EQ(window.ComboBox_FindInProjectTextToFind->List(), QStringList("main"));
    EXPECT_EQ(window.ComboBox_FindTextToFind->currentText(), "");

    WhenOpen([&](QWidget &) { QTest::keyClick(window.focusWidget(), Qt::Key_Escape); });
    EXPECT_EQ(window.ShowModal(), mrCancel);
}

TEST_F(Windows, ReplaceReturnsResultOfChosenButton) {
    TForm_FindAndReplaceWindow window;
    const struct {
        QPushButton *Button;
        int Result;
    } cases[] = {{window.Button_FindAndReplaceFindNext, mrIgnore},
                 {window.Button_FindAndReplaceReplace, mrOk},
                 {window.Button_FindAndReplaceReplaceAll, mrAll},
                 {window.Button_FindAndReplaceCancel, mrCancel}};
    for (const auto &[button, result] : cases) {
        WhenOpen([button](QWidget &) { button->click(); });
        EXPECT_EQ(window.ShowModal(), result);
    }
    EXPECT_EQ(window.ComboBox_FindAndReplaceTextToFind->List(), QStringList()); // empty texts are not added

    WhenOpen([&](QWidget &) { TypeAndEnter(window, "next"); });
    EXPECT_EQ(window.ShowModal(), TForm_FindAndReplaceWindow::FindNext);
}

TEST_F(Windows, ReplaceWindowKeepsItsPosition) {
    TForm_FindAndReplaceWindow window;
    for (const bool again : {false, true}) {
        WhenOpen([&](QWidget &) {
            EXPECT_EQ(window.pos() == QPoint(10, 20), again) << window.x();
            window.move(10, 20);
            window.reject();
        });
        window.ShowModal();
    }
}

TEST(FindAndReplaceWindow, RemembersTwentyTextsOldestFirst) {
    TForm_FindAndReplaceWindow window;
    QStringList texts;
    for (int i = 0; i < 21; ++i)
        texts << QString("label%1").arg(i);
    for (const QString &text : texts + QStringList("LABEL20")) {
        window.ComboBox_FindAndReplaceTextToFind->setEditText(text);
        window.Button_FindAndReplaceReplace->click();
    }
    EXPECT_EQ(window.ComboBox_FindAndReplaceTextToFind->List(), texts.mid(1));
    EXPECT_EQ(window.ComboBox_FindAndReplaceTextToFind->currentText(), "LABEL20");
}

TEST_F(Windows, GotoStartsEmptyAndReturnsTextAsTyped) {
    TForm_GotoWindow window;
    for (const char *text : {"12 ", "+5"}) {
        WhenOpen([&](QWidget &) { TypeAndEnter(window, text); });
        EXPECT_EQ(window.ShowModal(), mrOk);
        EXPECT_EQ(window.Edit_Goto->text(), text);
    }
}

TEST(SearchWindows, CaptionsFollowTheLanguage) {
    TForm_FindWindow window;
    TScriptedDialogs dialogs;
    for (const quint32 language : {2, 0}) {
        g_iLanguage = language;
        dialogs.OnForm("TForm_FindWindow", [](QObject &) { return mrCancel; });
        window.ShowModal();
        EXPECT_EQ(window.windowTitle(), GetLangFindDialog(language, 0));
        EXPECT_EQ(window.PageControl_FindWindow->tabText(1), GetLangFindDialog(language, 15));
        EXPECT_EQ(window.Button_FindCancel->text(), GetLangFindDialog(language, 20));
    }
}
