#include "platform/controls/WindowMessages.h"

#include "platform/ProgramLink.h"

#include <QWidget>

static void Restore(QWidget &window) {
    window.setWindowState(window.windowState() & ~Qt::WindowMinimized); // a maximised window stays so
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
