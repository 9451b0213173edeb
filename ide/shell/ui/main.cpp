#include "ide/project/ui/ProjectCommands.h"
#include "ide/shell/ui/Forms.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/shell/ui/ShellCommands.h"
#include "platform/ProgramLink.h"
#include "platform/TraceSink.h"
#include "platform/controls/Color.h"
#include "platform/controls/ExitRequests.h"
#include "platform/controls/WindowDialogs.h"
#include "platform/controls/WindowMessages.h"
#include "probelink/SoftwareBoard.h"

#include <QApplication>
#include <QFileInfo>

#include <cstdio>

static const char ApplicationClass[] = "TApplication";

// Brings the window of the instance that is already running to the front.
static void RaiseRunningInstance(const QString &name) {
    SendTraceText("Zentra ALREADY_EXISTS  ---in WinMain");
    TProgramWindow running = TProgramWindow::Find(ApplicationClass, name);
    running.Post(ProgramMessage::Restore);
    running.Post(ProgramMessage::BringToFront);
}

int main(int argc, char **argv) {
    // X11 is preferred, because on Wayland, floating panels cannot be moved and take the keyboard focus.
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "xcb;wayland");
    QApplication application(argc, argv);
    // Some desktops, such as KDE, can show the menu bar in their panel. There, it would also accept clicks
    // while a dialog is open or a build tool is running. The application must exist before this line, because
    // KDE resets the attribute while the application is being created.
    QCoreApplication::setAttribute(Qt::AA_DontUseNativeMenuBar);
    UseDesktopColors();
    g_asCmdLine = application.arguments().mid(1).join(' ');
    if (!g_asCmdLine.isEmpty()) g_asCmdLine = QFileInfo(g_asCmdLine).absoluteFilePath();
    SendTraceString(QString("lpCmdLine =%1; Len=%2---in WinMain").arg(g_asCmdLine).arg(g_asCmdLine.size()));

    QString name = QFileInfo(application.applicationFilePath()).completeBaseName();
    TInstanceLock instance(name);
    if (!instance.IsFirst()) {
        RaiseRunningInstance(name);
        if (qEnvironmentVariableIsSet(SoftwareBoard::FolderVariable))
            std::fputs("Zentra IDE is already running. To start it with a software board, "
                       "please close it first.\n",
                       stderr);
        else if (!g_asCmdLine.isEmpty())
            std::fprintf(stderr, "Zentra IDE is already running. Please open %s in its window.\n",
                         qPrintable(g_asCmdLine));
        return 0;
    }

    TWindowDialogs dialogs;
    TDialogs::Install(&dialogs);
    SendTraceString(g_asCmdLine + " ---in WinMain");
    RunGuarded("WinMain", [&] {
        // The forms are declared before the window, so that they are deleted after it.
        std::vector<std::unique_ptr<QWidget>> forms;
        TForm_MainWindow window;
        forms = CreateForms();
        TProgramWindowServer server(ApplicationClass, name,
                                    [&](unsigned message, std::uint64_t value, const QByteArray &) {
                                        if (message == ProgramMessage::KeyDown)
                                            PressFunctionKey(window, unsigned(value));
                                        else
                                            CarryOutWindowMessage(window, message);
                                    });
        HandleExitRequests(window, [&] { return window.Projects->ExitOnRequest(); });
        if (window.Settings.m_bMaximum)
            window.showMaximized();
        else
            window.show();
        application.exec();
    });
    return 0;
}
