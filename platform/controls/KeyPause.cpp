#include "platform/controls/KeyPause.h"

#include <QAbstractButton>
#include <QApplication>
#include <QKeyEvent>
#include <QToolTip>
#include <QWindow>

TKeyPause::TKeyPause(QWidget &window, const QString &hint) : m_Window(window), m_Hint(hint) {
    m_Pause.setSingleShot(true);
    m_Pause.setInterval(1000);
    connect(&m_Pause, &QTimer::timeout, [] { QToolTip::hideText(); });
    qApp->installEventFilter(this); // removed when this object is destroyed
}

// Returns true if the user is probably typing in a terminal: text, Backspace, Delete, or an arrow key that
// brings back an earlier command. Nobody needs these keys to answer the question, because the buttons are
// next to each other. If a button has an access key, such as Alt+Y, this shortcut does not arrive here. Esc
// may be an answer, so it only counts when it is released.
static bool IsTyping(const QEvent &event) {
    const bool isRelease = event.type() == QEvent::KeyRelease;
    if (!isRelease && event.type() != QEvent::KeyPress) return false;
    const int key = static_cast<const QKeyEvent &>(event).key();
    const bool isText = key > Qt::Key_Space && key < Qt::Key_Escape;
    return isText || key == Qt::Key_Backspace || key == Qt::Key_Delete || key == Qt::Key_Up ||
           key == Qt::Key_Down || (isRelease && key == Qt::Key_Escape);
}

bool TKeyPause::eventFilter(QObject *watched, QEvent *event) {
    // The first click of a double-click has answered the previous question. The second click must not answer
    // this question, because the user has not read it. It must not reach a button either, because this button
    // would get the keyboard focus, and Enter would press it.
    if (event->type() == QEvent::MouseButtonDblClick && watched == m_Window.windowHandle()) {
        const QPoint position = static_cast<QMouseEvent *>(event)->position().toPoint();
        if (qobject_cast<QAbstractButton *>(m_Window.childAt(position))) return true;
    }
    if (watched == &m_Window && event->type() == QEvent::WindowActivate) m_Pause.start();
    const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::ShortcutOverride;
    if (isKey && !m_FirstFocus) m_FirstFocus = m_Window.focusWidget();
    if (!m_Pause.isActive() && IsTyping(*event)) {
        // Moves the keyboard focus back to the original button, because a typed tab may have moved it.
        if (m_FirstFocus) m_FirstFocus->setFocus();
        m_Pause.start();
    }
    if (!isKey || !m_Pause.isActive()) return false;
    m_Pause.start();
    const QWidget *button = m_Window.focusWidget() ? m_Window.focusWidget() : &m_Window;
    QToolTip::showText(button->mapToGlobal(button->rect().bottomLeft()), m_Hint, &m_Window);
    event->accept(); // otherwise, the key would be treated as a shortcut
    return true;
}
