#include "pixmira/SegmiraForm.h"
#include "platform/controls/Color.h"
#include "platform/controls/WindowDialogs.h"

#include <QApplication>
#include <QIcon>
#include <QTimer>

// --hidden: started by the IDE, which shows the window when it wants to.
int main(int argc, char **argv) {
    QApplication application(argc, argv);
    UseDesktopColors();
    application.setWindowIcon(QIcon::fromTheme("video-display"));
    application.setQuitOnLastWindowClosed(false); // a question of the hidden window may be the last one
    TWindowDialogs dialogs;
    TDialogs::Install(&dialogs);

    // Its own folder: ZENTRA_HOME, which the IDE may hand down, names the IDE's.
    TSegmiraForm window(QCoreApplication::applicationDirPath() + "/");
    QObject::connect(&window, &TSegmiraForm::Closed, &application, &QCoreApplication::quit,
                     Qt::QueuedConnection);
    if (application.arguments().contains("--hidden"))
        window.setAttribute(Qt::WA_ShowWithoutActivating);
    else
        window.Receive(ProgramMessage::Show, 0);
    QTimer::singleShot(0, &window, &TSegmiraForm::LoadLcdConfigure);
    return application.exec();
}
