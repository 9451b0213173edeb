#include "ide/shell/MainWindow.h"

#include "platform/controls/WindowDialogs.h"

#include <QApplication>
#include <QIcon>

int main(int argc, char **argv) {
    QApplication application(argc, argv);
    QIcon::setThemeSearchPaths({"/usr/share/icons"});
    QIcon::setThemeName("breeze");

    TForm_MainWindow window;
    Form_MainWindow = &window;
    window.show();
    return application.exec();
}
