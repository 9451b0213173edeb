// main() of the test programs that open windows.
#include <QApplication>
#include <QIcon>

#include <gtest/gtest.h>

int main(int argc, char **argv) {
    testing::InitGoogleTest(&argc, argv);
    QApplication application(argc, argv);
    QIcon::setThemeSearchPaths({"/usr/share/icons"});
    QIcon::setThemeName("breeze");
    return RUN_ALL_TESTS();
}
