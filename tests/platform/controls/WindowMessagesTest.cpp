#include "platform/controls/WindowMessages.h"
#include "platform/ProgramLink.h"

#include <QWidget>
#include <gtest/gtest.h>

TEST(WindowMessages, AreCarriedOut) {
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
