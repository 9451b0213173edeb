#include "ide/texts/ui/ConfirmWindow.h"
#include "ide/texts/ui/MessageWindow.h"
#include "ide/texts/ui/Messages.h"
#include "ide/texts/ui/YesNoWindow.h"
#include "tests/Printers.h"
#include "tests/Windows.h"

#include <QCheckBox>
#include <QPushButton>
#include <QTest>

TEST_F(Windows, QuestionsReturnResultOfChosenButton) {
    TForm_YesNoWindow yesNo;
    TForm_ConfirmWindow confirm;
    auto press = [](Qt::Key key) {
        return [key](QWidget &window) { QTest::keyClick(window.focusWidget(), key); };
    };
    auto click = [](QPushButton *button) { return [button](QWidget &) { button->click(); }; };
    const struct {
        TMessageForm &Window;
        std::function<void(QWidget &)> Act;
        int Result;
    } cases[] = {
        {yesNo, click(yesNo.Button_YesNoWindowNo), mrNo},
        {yesNo, press(Qt::Key_Return), mrYes}, // Yes is still the default after the user has pressed No
        {yesNo, press(Qt::Key_Escape), mrCancel},
        {confirm, click(confirm.Button_ConfirmWindowAll), mrAll},
        {confirm, press(Qt::Key_Return), mrYes},
        {confirm, click(confirm.Button_ConfirmWindowNo), mrNo},
        {confirm, click(confirm.Button_ConfirmWindowCancel), mrCancel},
        {confirm, [](QWidget &window) { window.close(); }, mrCancel},
    };
    for (const auto &[window, act, result] : cases) {
        window.SetMessage(0, "Notice", "Replace?");
        WhenOpen(act);
        EXPECT_EQ(window.ShowModal(), result);
    }
    for (int result : {mrNo, mrYes}) { // SetDefault() only affects the next question
        if (result == mrNo) yesNo.SetDefault(yesNo.Button_YesNoWindowNo);
        WhenOpen(press(Qt::Key_Return));
        EXPECT_EQ(yesNo.ShowModal(), result);
    }
}

TEST_F(Windows, InterruptingWindowsIgnoreKeysAtFirst) {
    TForm_YesNoWindow yesNo;
    TForm_MessageWindow notice;
    Form_YesNoWindow = &yesNo;
    Form_MessageWindow = &notice;
    const std::function<void()> windows[] = {
        [] { EXPECT_EQ(AskWithDefaultNo("Reset?"), mrCancel); },
        [] { EXPECT_FALSE(AskUpdateFiles({"main.c"})); },
        [] { EXPECT_EQ(AskOverwriteChanged("main.c"), mrCancel); },
        [] { ShowCannotWriteMessage("main.c"); },
    };
    for (const auto &open : windows) {
        WhenOpen([](QWidget &window) {
            ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
            QTest::keyClick(window.windowHandle(), Qt::Key_Return);
            EXPECT_TRUE(window.isVisible()) << window.windowTitle().toStdString();
            window.close();
        });
        open();
    }
    Form_YesNoWindow = nullptr;
    Form_MessageWindow = nullptr;
}

TEST_F(Windows, TypingAfterShortBreakDoesNotAnswerQuestion) {
    TForm_YesNoWindow yesNo;
    Form_YesNoWindow = &yesNo;
    WhenOpen([&](QWidget &window) {
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
        QTest::qWait(1100);
        for (const int key : {Qt::Key_Tab, Qt::Key_N, Qt::Key_Return})
            QTest::keyClick(window.windowHandle(), Qt::Key(key));
        EXPECT_EQ(window.focusWidget(), yesNo.Button_YesNoWindowNo);
        window.close();
    });
    EXPECT_EQ(AskWithDefaultNo("Replace?"), mrCancel);
    Form_YesNoWindow = nullptr;
}

TEST(QuestionWindows, ButtonsUseLanguageOfQuestion) {
    TForm_ConfirmWindow window;
    const QPushButton *buttons[] = {window.Button_ConfirmWindowYes, window.Button_ConfirmWindowNo,
                                    window.Button_ConfirmWindowCancel, window.Button_ConfirmWindowAll};
    const QStringList captions[] = {{"Yes", "No", "Cancel", "All"}, {"是", "否", "取消", "全部"}};
    for (const quint32 language : {0, 1}) {
        window.SetMessage(language, "Notice", "Replace?");
        for (int i = 0; i < 4; ++i)
            EXPECT_EQ(buttons[i]->text(), captions[language][i]);
    }
}

TEST(QuestionWindows, HiddenSkipCheckBoxIsNotChecked) {
    TForm_YesNoWindow window;
    window.ck_Skip->setChecked(true);
    EXPECT_FALSE(window.IsSkipChecked());
    window.ShowSkipCheckBox(true);
    EXPECT_TRUE(window.IsSkipChecked());
}
