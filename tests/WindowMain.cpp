// main() of the test programs that open windows.
#include "platform/Files.h"

#include <QApplication>
#include <QIcon>
#include <QTemporaryDir>

#include <gtest/gtest.h>
#include <sanitizer/lsan_interface.h>

static const char TwoScreens[] = R"({"screens": [
    {"name": "left", "width": 800, "height": 800}, {"name": "right", "x": 800, "width": 800, "height": 800}]})";

static int RunTests(int argc, char **argv) {
    QTemporaryDir runtime; // keeps the sockets and locks of parallel test runs apart
    qputenv("XDG_RUNTIME_DIR", runtime.path().toUtf8());
    if (const QString screens = runtime.filePath("screens.json");
        qgetenv("QT_QPA_PLATFORM") == "offscreen" && WriteFile(screens, TwoScreens))
        qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + screens.toUtf8());
    QApplication application(argc, argv);
    application.setDoubleClickInterval(20); // tests wait this long between two single clicks
    QIcon::setThemeSearchPaths({"/usr/share/icons"});
    QIcon::setThemeName("breeze");
    return RUN_ALL_TESTS();
}

int main(int argc, char **argv) {
    testing::InitGoogleTest(&argc, argv);
    const int result = RunTests(argc, argv);
    // Checks for memory leaks now. At the end of the program, the check could report messages that the thread
    // of the message bus has not sent yet.
    __lsan_do_leak_check();
    return result;
}
