#include "platform/controls/Form.h"
#include "platform/controls/Memo.h"
#include "platform/controls/Timer.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"
#include "tests/Windows.h"

#include <QAbstractItemView>
#include <QClipboard>
#include <QComboBox>
#include <QGuiApplication>
#include <QLabel>
#include <QLineEdit>
#include <QMessageBox>
#include <QPushButton>
#include <QScreen>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QToolTip>
#include <QVBoxLayout>
#include <QWheelEvent>
#include <QWindow>

namespace {

class TNameForm : public TForm {
public:
    TNameForm() {
        auto *layout = new QVBoxLayout(this);
        layout->addWidget(&Name);
        layout->addWidget(&All);
        connect(&All, &QPushButton::clicked, this, [this] { done(mrAll); });
    }
    QLineEdit Name;
    QPushButton All{"All"};
    int Shown = 0;

protected:
    void FormShow() override {
        ++Shown;
        Name.setText("main");
    }
};

} // namespace

TEST_F(Windows, ShowModalReturnsHowFormWasClosed) {
    TNameForm form;
    const struct {
        std::function<void(QWidget &)> Act;
        int Result;
    } cases[] = {
        {[&](QWidget &) { QTest::keyClick(&form.Name, Qt::Key_Escape); }, mrCancel},
        {[&](QWidget &) { form.close(); }, mrCancel},
        {[&](QWidget &) { form.All.click(); }, mrAll},
        {[&](QWidget &) { form.accept(); }, mrOk},
    };
    int shown = 0;
    for (const auto &[act, result] : cases) {
        form.Name.setText("left over");
        WhenOpen([&](QWidget &window) {
            EXPECT_EQ(form.Name.text(), "main");
            EXPECT_LE((window.pos() + window.rect().center() - window.screen()->availableGeometry().center())
                          .manhattanLength(),
                      2);
            act(window);
        });
        EXPECT_EQ(form.ShowModal(), result);
        EXPECT_EQ(form.Shown, ++shown);
    }
}

TEST_F(Windows, ReopenedFormDoesNotFocusLastButton) {
    TNameForm form;
    for (int showing = 0; showing < 2; ++showing) {
        WhenOpen([&](QWidget &) {
            EXPECT_NE(form.focusWidget(), &form.All);
            form.All.setFocus();
            form.All.click();
        });
        form.ShowModal();
    }
}

TEST_F(Windows, FormFitsOnScreen) {
    TNameForm form;
    const int room = form.screen()->availableGeometry().height();
    for (const int needed : {0, 3 * room}) {
        form.resize(300, 2 * room);
        form.Name.setMinimumHeight(needed);
        WhenOpen([&](QWidget &window) {
            EXPECT_LT(form.height(), room);
            EXPECT_TRUE(form.All.isVisible());
            EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
            EXPECT_EQ(form.focusWidget(), &form.Name);
            form.accept();
        });
        EXPECT_EQ(form.ShowModal(), mrOk);
    }
}

TEST_F(Windows, TallFormWithOnlyTextScrollsWithKeyboard) {
    TForm form;
    QLabel text("Version");
    text.setMinimumHeight(3 * form.screen()->availableGeometry().height());
    (new QVBoxLayout(&form))->addWidget(&text);
    WhenOpen([&](QWidget &window) {
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
        const int top = text.mapTo(&form, QPoint()).y();
        QTest::keyClick(window.windowHandle(), Qt::Key_PageDown);
        EXPECT_LT(text.mapTo(&form, QPoint()).y(), top);
        form.accept();
    });
    form.ShowModal();
}

TEST_F(Windows, MouseWheelDoesNotChangeAChoice) {
    TForm form;
    QComboBox chips;
    chips.addItems({"one", "other"});
    (new QVBoxLayout(&form))->addWidget(&chips);
    WhenOpen([&](QWidget &) {
        QWheelEvent wheel({5, 5}, chips.mapToGlobal(QPointF(5, 5)), {}, {0, -120}, {}, {}, {}, false);
        QApplication::sendEvent(&chips, &wheel);
        EXPECT_EQ(chips.currentText(), "one");
        form.accept();
    });
    form.ShowModal();
}

TEST_F(Windows, FormOpensOnScreenOfActiveWindow) {
    QWidget used;
    for (QScreen *screen : QGuiApplication::screens()) {
        used.setGeometry(screen->availableGeometry());
        used.show();
        used.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&used));
        TNameForm form;
        WhenOpen([&](QWidget &) {
            EXPECT_TRUE(screen->geometry().contains(form.geometry())) << screen->name().toStdString();
            form.accept();
        });
        form.ShowModal();
    }
}

TEST_F(Windows, HiddenFormNeverOwnsAnotherForm) {
    TNameForm one, other;
    for (TNameForm *form : {&one, &other}) {
        WhenOpen([&](QWidget &) {
            const QWindow *owner = form->windowHandle()->transientParent();
            EXPECT_TRUE(!owner || owner->isVisible());
            form->accept();
        });
        form->ShowModal();
    }
}

TEST_F(Windows, MessageBoxReturnsPressedButton) {
    WhenOpen([](QWidget &box) {
        EXPECT_EQ(box.windowTitle(), "Notice");
        EXPECT_EQ(static_cast<QMessageBox &>(box).text(), "Save <b>x</b>?");
        static_cast<QMessageBox &>(box).button(QMessageBox::No)->click();
    });
    EXPECT_EQ(ShowMessageBox("Notice", "Save <b>x</b>?", {mrYes, mrNo, mrCancel}), mrNo);
    WhenOpen([](QWidget &box) { QTest::keyClick(&box, Qt::Key_Escape); });
    EXPECT_EQ(ShowMessageBox("Notice", "Save?", {mrYes, mrNo, mrCancel}), mrCancel);
}

TEST_F(Windows, KeysAreIgnoredWhileUserIsTyping) {
    const auto press = [](QWidget &box, Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
        QTest::keyClick(box.windowHandle(), key, modifiers); // sent to the window, as a real key press is
        return box.isVisible();
    };
    const std::function<void(QMessageBox &)> answers[] = {
        [&](QMessageBox &box) {
            QTest::qWait(1100);
            // The user repeats a command in a terminal. He presses Enter before he releases the arrow key.
            QTest::keyPress(box.windowHandle(), Qt::Key_Up);
            EXPECT_TRUE(press(box, Qt::Key_Return));
            QTest::qWait(1100);
            QTest::keyPress(box.windowHandle(), Qt::Key_Backspace); // he corrects the command
            EXPECT_TRUE(press(box, Qt::Key_Return));
            box.button(QMessageBox::No)->click();
        },
        [&](QMessageBox &box) {
            QTest::qWait(600);
            EXPECT_TRUE(press(box, Qt::Key_Y)) << "the user is still typing";
            QTest::qWait(600);
            EXPECT_TRUE(press(box, Qt::Key_Y));
            EXPECT_EQ(QToolTip::text(), "Pause");
            QTest::qWait(1100);
            while (box.focusWidget() != box.button(QMessageBox::No))
                ASSERT_TRUE(press(box, Qt::Key_Tab)); // after the pause, each key works immediately
            press(box, Qt::Key_Return);
        },
        [&](QMessageBox &box) {
            QTest::qWait(1100);
            press(box, Qt::Key_Tab);
            EXPECT_TRUE(press(box, Qt::Key_N)) << "the user is typing a command that begins with this letter";
            EXPECT_EQ(box.focusWidget(), box.button(QMessageBox::Yes));
            QTest::qWait(1100);
            press(box, Qt::Key_N, Qt::AltModifier);
        },
    };
    for (const auto &answer : answers) {
        WhenOpen([&](QWidget &window) {
            ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
            for (const Qt::Key key : {Qt::Key_Y, Qt::Key_Space, Qt::Key_Return, Qt::Key_Escape})
                EXPECT_TRUE(press(window, key)) << key;
            EXPECT_TRUE(press(window, Qt::Key_Y, Qt::AltModifier));
            answer(static_cast<QMessageBox &>(window));
            if (!QTest::qWaitFor([&] { return !window.isVisible(); }, 500)) window.close();
        });
        EXPECT_EQ(TDialogs::Current().ShowMessageBox({"Notice", "Save?", {mrYes, mrNo, mrCancel}, "Pause"}),
                  mrNo);
    }
}

TEST_F(Windows, DoubleClickDoesNotAnswerNextQuestion) {
    WhenOpen([](QWidget &window) {
        auto &box = static_cast<QMessageBox &>(window);
        QWidget *yes = box.button(QMessageBox::Yes);
        const QPoint position = yes->mapTo(&box, yes->rect().center());
        QMouseEvent secondPress(QEvent::MouseButtonDblClick, position, box.mapToGlobal(position),
                                Qt::LeftButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(box.windowHandle(), &secondPress);
        QTest::mouseRelease(yes, Qt::LeftButton);
        EXPECT_TRUE(box.isVisible());
        QTest::mouseClick(box.button(QMessageBox::No), Qt::LeftButton);
    });
    EXPECT_EQ(TDialogs::Current().ShowMessageBox({"Notice", "Overwrite?", {mrYes, mrNo}, "Pause"}), mrNo);
}

TEST_F(Windows, SaveDialogTreatsBackslashLikeSlash) {
    const QTemporaryDir temporary;
    const QString folder = temporary.filePath("my\\project"); // the name of one folder
    ASSERT_TRUE(QDir().mkdir(folder));
    for (const char *entered : {"src\\main.c", "src\\test/main.c"}) {
        WhenOpen([&](QWidget &window) {
            auto *name = window.findChild<QLineEdit *>("fileNameEdit");
            name->setText(entered);
            QTest::keyClick(name, Qt::Key_Return);
        });
        EXPECT_EQ(AskForFile({.Folder = folder, .Kind = TFileQuestion::SaveFile}),
                  folder + "/" + QString(entered).replace('\\', '/'));
    }
}

TEST(Form, FormShowRunsBeforeScriptedAnswer) {
    TNameForm form;
    TScriptedDialogs dialogs;
    dialogs.OnForm("TForm", [&](QObject &) { return form.Name.text() == "main" ? mrYes : mrNo; });
    EXPECT_EQ(form.ShowModal(), mrYes);
    EXPECT_FALSE(form.isVisible());
}

TEST(Timer, RunsOnlyIfEnabledWithAnInterval) {
    TTimer timer(nullptr, 0, true);
    EXPECT_FALSE(timer.isActive());
    timer.SetInterval(1);
    EXPECT_TRUE(timer.isActive());
    timer.SetEnabled(false);
    timer.SetInterval(5);
    EXPECT_FALSE(timer.isActive());
    timer.SetEnabled(true);
    EXPECT_TRUE(timer.isActive());
    EXPECT_EQ(timer.Interval(), 5);
}

TEST(Timer, ThrottledTimerPausesMuchLongerThanWorkTook) {
    TTimer timer(nullptr, 1, true);
    QElapsedTimer work, rest;
    work.start();
    QTest::qSleep(20);
    const qint64 least = 10 * work.elapsed();
    timer.ThrottleAfter(work);
    rest.start();
    ASSERT_TRUE(QSignalSpy(&timer, &TTimer::timeout).wait(60'000));
    EXPECT_GT(rest.elapsed(), least);
}

TEST_F(Windows, MemoPastesTextAndIgnoresEmptyClipboard) {
    TMemo memo;
    for (const char *text : {"", "ROM\n2"}) {
        auto *content = new QMimeData;
        if (*text) content->setText(text);
        QGuiApplication::clipboard()->setMimeData(content);
        QTest::keyClick(&memo, Qt::Key_V, Qt::ControlModifier);
        EXPECT_EQ(memo.toPlainText(), text);
    }
}

TEST_F(Windows, FileDialogDoesNotMoveDraggedFiles) {
    WhenOpen([](QWidget &dialog) {
        for (const char *name : {"listView", "treeView"}) {
            const auto *files = dialog.findChild<QAbstractItemView *>(name);
            EXPECT_TRUE(files && !files->acceptDrops()) << name;
        }
        dialog.close();
    });
    TDialogs::Current().AskForFiles({});
}
