#include "platform/controls/QuietWait.h"

#include <QApplication>

namespace {

class TDropRefusal : public QObject {
    bool eventFilter(QObject *, QEvent *event) override {
        const bool isDrop = event->type() == QEvent::DragEnter || event->type() == QEvent::DragMove ||
                            event->type() == QEvent::Drop;
        if (isDrop) event->ignore();
        return isDrop;
    }
};

} // namespace

void PaintWindows() {
    TDropRefusal refusal;
    qApp->installEventFilter(&refusal); // removed when "refusal" is destroyed
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::ExcludeSocketNotifiers |
                                    QEventLoop::X11ExcludeTimers);
}
