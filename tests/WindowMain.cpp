// main() of the test programs that open windows.
#include "platform/Files.h"

#include <QApplication>
#include <QIcon>
#include <QProcessEnvironment>
#include <QTemporaryDir>

#include <gtest/gtest.h>
#include <sanitizer/lsan_interface.h>

static const char TwoScreens[] = R"({"screens": [
    {"name": "left", "width": 800, "height": 800}, {"name": "right", "x": 800, "width": 800, "height": 800}]})";

// Ignores the user's language, fonts and screen settings, so that the tests have the same results on every
// machine.
static void ResetEnvironment() {
    for (const QString &name : QProcessEnvironment::systemEnvironment().keys())
        if (name.startsWith("QT_") && name != "QT_QPA_PLATFORM") qunsetenv(name.toUtf8());
    qputenv("LC_ALL", "C.UTF-8");
    qunsetenv("LANGUAGE"); // Qt prefers it to LC_ALL
    qputenv("FONTCONFIG_FILE", SOURCE_FOLDER "/tests/fonts.conf");
}

static int RunTests(int argc, char **argv) {
    ResetEnvironment();
    QTemporaryDir runtime; // keeps the sockets and locks of parallel test runs apart
    qputenv("XDG_RUNTIME_DIR", runtime.path().toUtf8());
    qputenv("XDG_CONFIG_HOME", runtime.path().toUtf8()); // hides the user's own font settings from the tests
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
