#include "pixmira/SegmiraForm.h"
#include "platform/controls/Color.h"
#include "platform/controls/ExitRequests.h"
#include "platform/controls/WindowDialogs.h"

#include <QApplication>
#include <QIcon>
#include <QTimer>

// The IDE starts the program with "--hidden", and sends a message when it wants the window to appear.
int main(int argc, char **argv) {
    QApplication application(argc, argv);
    UseDesktopColors();
    application.setWindowIcon(QIcon::fromTheme("video-display"));
    // While the main window is hidden, closing a message box must not end the program.
    application.setQuitOnLastWindowClosed(false);
    TWindowDialogs dialogs;
    TDialogs::Install(&dialogs);

    // Do not use ProgramFolder() here. The IDE may pass on its environment variable ZENTRA_HOME, which
    // contains the IDE's folder.
    TSegmiraForm window(QCoreApplication::applicationDirPath() + "/");
    QObject::connect(&window, &TSegmiraForm::Closed, &application, &QCoreApplication::quit,
                     Qt::QueuedConnection);
    HandleExitRequests(window, [&] { return !window.Panel().m_bModified || window.close(); });
    if (application.arguments().contains("--hidden"))
        window.setAttribute(Qt::WA_ShowWithoutActivating);
    else
        window.Receive(ProgramMessage::Show, 0);
    QTimer::singleShot(0, &window, &TSegmiraForm::LoadLcdConfigure);
    return application.exec();
}
