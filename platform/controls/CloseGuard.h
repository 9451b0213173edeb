#pragma once

#include <QCloseEvent>
#include <QCoreApplication>
#include <QWidget>
#include <QWindow>

// As long as this object exists, the user can neither close the window nor end the program. Create it at the
// beginning of a closeEvent() that asks questions. Otherwise, if the user clicks the close box or logs out
// before he has answered, the window may close, and his unsaved work would be lost.
class TCloseGuard : public QObject {
public:
    explicit TCloseGuard(const QWidget &window) : m_Window(window.windowHandle()) {
        qApp->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override {
        const bool isClose = event->type() == QEvent::Close && watched == m_Window;
        if (!isClose && event->type() != QEvent::Quit) return false;
        event->ignore();
        return true;
    }

private:
    const QObject *const m_Window;
};
