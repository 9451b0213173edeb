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
        window.close();
        return true;
    }
    return false;
}

void PressFunctionKey(QWidget &window, unsigned key) {
    constexpr unsigned f1 = 112, f12 = 123;
    if (key < f1 || key > f12 || QApplication::activeModalWidget()) return;
    const QKeySequence shortcut(Qt::Key_F1 + int(key - f1));
    for (QAction *action : window.findChildren<QAction *>())
        if (action->shortcuts().contains(shortcut) && action->isVisible())
            return QTimer::singleShot(0, action, &QAction::trigger); // do not wait for the command
}
