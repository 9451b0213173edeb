#include "platform/controls/WindowMessages.h"

#include "platform/ProgramLink.h"

#include <QAction>
#include <QApplication>
#include <QTimer>
#include <QWidget>

static void Restore(QWidget &window) {
    window.setWindowState(window.windowState() & ~Qt::WindowMinimized); // a maximised window stays maximised
}

bool CarryOutWindowMessage(QWidget &window, unsigned message) {
    switch (message) {
    case ProgramMessage::Show:
        window.show();
        return true;
    case ProgramMessage::Hide:
        window.hide();
        return true;
    case ProgramMessage::Restore:
        Restore(window);
        window.show();
        return true;
    case ProgramMessage::BringToFront:
        Restore(window);
        window.raise();
        window.activateWindow();
        return true;
    case ProgramMessage::Close:
        // The command that has opened a dialog still needs the open files.
        if (!QApplication::activeModalWidget()) window.close();
        return true;
    }
    return false;
}

void PressFunctionKey(QWidget &window, unsigned key) {
    constexpr unsigned f1 = 112, f12 = 123;
    if (key < f1 || key > f12) return;
    const QKeySequence shortcut(Qt::Key_F1 + int(key - f1));
    for (QAction *action : window.findChildren<QAction *>())
        if (action->shortcuts().contains(shortcut) && action->isVisible()) {
            // A timer runs the command, so that the sender does not have to wait for it. With 0 ms, Qt would
            // post an event instead of starting a timer, and PaintWindows() could run the command in the
            // middle of another one. Before the timer expires, an earlier command may have opened a dialog.
            return QTimer::singleShot(1, action, [action] {
                if (!QApplication::activeModalWidget()) action->trigger();
            });
        }
}
