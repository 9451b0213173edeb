#include "platform/controls/ExitRequests.h"

#include <QApplication>
#include <QSessionManager>
#include <QSocketNotifier>
#include <QWidget>

#include <csignal>
#include <cstdlib>

#include <fcntl.h>
#include <unistd.h>

static int SignalPipe[2];
static volatile std::sig_atomic_t LastSignal;

// Signal handlers may only call a few functions, such as write(). So the rest happens in the event loop.
static void OnSignal(int signal) {
    LastSignal = signal;
    (void)!::write(SignalPipe[1], "", 1);
}

void HandleExitRequests(QWidget &window, const std::function<bool()> &prepare) {
    QObject::connect(qApp, &QGuiApplication::commitDataRequest, &window, [prepare](QSessionManager &session) {
        if (!session.allowsInteraction()) return;
        QWidget *dialog = QApplication::activeModalWidget();
        if (dialog) dialog->activateWindow(); // shows the user why he stays logged in
        if (dialog || !prepare()) session.cancel();
    });

    if (::pipe2(SignalPipe, O_CLOEXEC | O_NONBLOCK) != 0) return;
    auto *notifier = new QSocketNotifier(SignalPipe[0], QSocketNotifier::Read, &window);
    QObject::connect(notifier, &QSocketNotifier::activated, &window, [&window, prepare] {
        char bytes[16];
        (void)!::read(SignalPipe[0], bytes, sizeof bytes);
        // The taskbar shows the user that a dialog prevents the exit. The dialog does not get the keyboard
        // focus, because he may already be typing the next command in the terminal.
        const QWidget *dialog = QApplication::activeModalWidget();
        if (dialog) QApplication::alert(&window);
        if (dialog || !prepare()) return;
        // End with the signal, but only after main() has returned. Otherwise, if a shell script has started
        // the program, Ctrl+C would not end the script.
        std::atexit([] {
            std::signal(LastSignal, SIG_DFL);
            std::raise(LastSignal);
        });
        qApp->quit();
    });
    for (const int signal : {SIGHUP, SIGINT, SIGTERM})
        if (std::signal(signal, OnSignal) == SIG_IGN) std::signal(signal, SIG_IGN); // started with nohup
}
