#include "platform/controls/WindowMessages.h"
#include "platform/ProgramLink.h"
#include "platform/controls/QuietWait.h"

#include <QAction>
#include <QApplication>
#include <QDialog>
#include <QEventLoop>
#include <QMainWindow>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

TEST(WindowMessages, ChangeWindowState) {
    QWidget window;
    EXPECT_TRUE(CarryOutWindowMessage(window, ProgramMessage::Show));
    EXPECT_TRUE(window.isVisible());
    window.showMaximized();
    window.setWindowState(window.windowState() | Qt::WindowMinimized);
    EXPECT_TRUE(CarryOutWindowMessage(window, ProgramMessage::BringToFront));
    EXPECT_EQ(window.windowState() & ~Qt::WindowActive, Qt::WindowMaximized);
    EXPECT_TRUE(CarryOutWindowMessage(window, ProgramMessage::Hide));
    EXPECT_FALSE(window.isVisible());
    EXPECT_TRUE(CarryOutWindowMessage(window, ProgramMessage::Restore));
    EXPECT_TRUE(window.isVisible());
    QDialog question(&window);
    question.open();
    EXPECT_TRUE(CarryOutWindowMessage(window, ProgramMessage::Close));
    EXPECT_TRUE(window.isVisible());
    question.close();
    EXPECT_TRUE(CarryOutWindowMessage(window, ProgramMessage::Close));
    EXPECT_FALSE(window.isVisible());
    EXPECT_FALSE(CarryOutWindowMessage(window, ProgramMessage::User));
}

TEST(WindowMessages, FunctionKeysOfOtherProgramsRunCommands) {
    QMainWindow window;
    int runs = 0;
    auto *build = new QAction(&window);
    build->setShortcut(Qt::Key_F10);
    QObject::connect(build, &QAction::triggered, [&] { ++runs; });
    const auto press = [&](unsigned key) {
        PressFunctionKey(window, key);
        QEventLoop loop;
        QTimer::singleShot(1, &loop, &QEventLoop::quit); // later than the timer that runs the command
        loop.exec();
        return runs;
    };
    EXPECT_EQ(press(121), 1);
    EXPECT_EQ(press(120), 1);
    EXPECT_EQ(press(121 + 256), 1);
    build->setEnabled(false);
    EXPECT_EQ(press(121), 1);
    build->setEnabled(true);
    QDialog question(&window);
    QTimer::singleShot(0, &question, &QDialog::open); // an earlier command opens it before the timer runs
    EXPECT_EQ(press(121), 1);
}

TEST(WindowMessages, FunctionKeysWaitUntilTheCurrentCommandHasReturned) {
    QMainWindow window;
    QStringList calls;
    bool isBuilding = false;
    TProgramWindowServer server("TApplication", "Keys", [&](unsigned, std::uint64_t key, const QByteArray &) {
        EXPECT_FALSE(isBuilding);
        PressFunctionKey(window, unsigned(key));
    });
    const auto addCommand = [&](Qt::Key key, const std::function<void()> &run) {
        auto *action = new QAction(&window);
        action->setShortcut(key);
        QObject::connect(action, &QAction::triggered, run);
    };
    addCommand(Qt::Key_F5, [&] { calls << "go"; });
    addCommand(Qt::Key_F9, [&] { calls << "reset"; });
    addCommand(Qt::Key_F10, [&] {
        for (unsigned key : {120, 116, 120})
            TProgramWindow::Find("TApplication", "Keys").Post(ProgramMessage::KeyDown, key);
        isBuilding = true;
        for (int i = 0; i < 10; ++i) {
            QMetaObject::invokeMethod(
                &window, [] {}, Qt::QueuedConnection); // updated controls also post events
            PaintWindows();
            QTest::qSleep(1);
        }
        isBuilding = false;
        calls << "built";
    });
    PressFunctionKey(window, 121);
    PressFunctionKey(window, 116); // both keys arrive before the first command starts
    EXPECT_TRUE(QTest::qWaitFor([&] { return calls.size() == 5; }));
    EXPECT_EQ(calls, QStringList({"built", "go", "reset", "go", "reset"}));
}
