#include "platform/controls/QuietWait.h"

#include <QApplication>

namespace {

// Filters out the events that processEvents() cannot exclude.
class TEventBarrier : public QObject {
    bool eventFilter(QObject *, QEvent *event) override {
        switch (event->type()) {
        case QEvent::DragEnter:
        case QEvent::DragMove:
        case QEvent::Drop:
            event->ignore();
            return true;
        // Qt's GLib event loop ignores ExcludeSocketNotifiers. Nothing is lost, because the socket keeps its
        // data and is reported again by the next event loop.
        case QEvent::SockAct:
            return true;
        default:
            return false;
        }
    }
};

} // namespace

void PaintWindows() {
    TEventBarrier barrier;
    qApp->installEventFilter(&barrier); // removed when "barrier" is destroyed
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::ExcludeSocketNotifiers |
                                    QEventLoop::X11ExcludeTimers);
}
