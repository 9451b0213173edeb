#include "platform/controls/WindowMessages.h"
#include "platform/ProgramLink.h"

#include <QAction>
#include <QApplication>
#include <QDialog>
#include <QMainWindow>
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
        QCoreApplication::processEvents();
        return runs;
    };
    EXPECT_EQ(press(121), 1);
    EXPECT_EQ(press(120), 1);
    EXPECT_EQ(press(121 + 256), 1);
    build->setEnabled(false);
    EXPECT_EQ(press(121), 1);
    build->setEnabled(true);
    QDialog question(&window);
    question.open();
    EXPECT_EQ(press(121), 1);
}
