#include "ide/texts/ui/MessageWindow.h"
#include "ide/texts/Multilanguage.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"
#include "tests/Windows.h"

#include <QDir>
#include <QLabel>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTest>

TEST_F(Windows, MessageShowsPictureOnlyForItsStyle) {
    QTemporaryDir home;
    qputenv("ZENTRA_HOME", home.path().toUtf8());
    ASSERT_TRUE(QDir(home.path()).mkpath("icon/Others"));
    QPixmap difference(300, 120);
    difference.fill(Qt::red);
    ASSERT_TRUE(difference.save(home.filePath("icon/Others/Corvo75_vs_Corvo76_diff.bmp")));

    TForm_MessageWindow window;
    using T = TForm_MessageWindow;
    const struct {
        int Style;
        bool HasPicture;
    } cases[] = {
        {T::Plain, false}, {T::Corvo75ToCorvo76, true}, {T::Corvo95ToCorvo96, false}, {T::Plain, false}};
    // This test does not create the picture for Corvo95ToCorvo96, so the window must not show one.
    for (const auto &[style, hasPicture] : cases) {
        bool shown = false;
        WhenOpen([&](QWidget &) {
            shown = true;
            EXPECT_EQ(window.windowTitle(), "Notice");
            EXPECT_EQ(window.Message(), "Converted <b>");
            EXPECT_EQ(window.Image_MessageWindowPicture->isVisible(), hasPicture);
            EXPECT_EQ(window.width() > 300 && window.height() > 200, hasPicture);
            QTest::keyClick(window.focusWidget(), Qt::Key_Return);
        });
        window.ShowModalMessage(0, "Notice", style, "Converted <b>");
        EXPECT_TRUE(shown);
    }
    qunsetenv("ZENTRA_HOME");
}

TEST(MessageWindow, ScriptedTestFindsMessageByText) {
    TForm_MessageWindow window;
    TScriptedDialogs dialogs;
    dialogs.Answer("File Not", mrOk);
    g_iLanguage = 2;
    window.ShowModalMessage(2, GetLangMessage(2, txNotice), 0, "File Not Found!");
    EXPECT_TRUE(dialogs.Finished());
    EXPECT_EQ(window.Button_MessageWindowOK->text(), "提示");
    g_iLanguage = 0;
}
