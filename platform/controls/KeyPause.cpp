#include "platform/controls/KeyPause.h"

#include <QApplication>
#include <QKeyEvent>
#include <QToolTip>

TKeyPause::TKeyPause(QWidget &window, const QString &hint) : m_Window(window), m_Hint(hint) {
    m_Pause.setSingleShot(true);
    m_Pause.setInterval(1000);
    connect(&m_Pause, &QTimer::timeout, [] { QToolTip::hideText(); });
    qApp->installEventFilter(this); // removed when this object is destroyed
}

// Returns true if the user is probably typing in a terminal: letters, or an arrow key that brings back an
// earlier command. A letter only counts when it is released, because it may answer the question. An arrow key
// already counts when it is pressed, because fast typists press Enter before they release it. The buttons are
// next to each other, so nobody needs Up and Down to choose one.
static bool IsTyping(const QEvent &event) {
    const bool isRelease = event.type() == QEvent::KeyRelease;
    if (!isRelease && event.type() != QEvent::KeyPress) return false;
    const auto &key = static_cast<const QKeyEvent &>(event);
    return key.key() == Qt::Key_Up || key.key() == Qt::Key_Down ||
           (isRelease && !key.text().trimmed().isEmpty());
}

bool TKeyPause::eventFilter(QObject *watched, QEvent *event) {
    if (watched == &m_Window && event->type() == QEvent::WindowActivate) {
        if (!m_FirstFocus) m_FirstFocus = m_Window.focusWidget();
        m_Pause.start();
    }
    if (!m_Pause.isActive() && IsTyping(*event)) {
        // Moves the keyboard focus back to the original button, because a typed tab may have moved it.
        if (m_FirstFocus) m_FirstFocus->setFocus();
        m_Pause.start();
    }
    const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::ShortcutOverride;
    if (!isKey || !m_Pause.isActive()) return false;
    m_Pause.start();
    const QWidget *button = m_Window.focusWidget() ? m_Window.focusWidget() : &m_Window;
    QToolTip::showText(button->mapToGlobal(button->rect().bottomLeft()), m_Hint, &m_Window);
    event->accept(); // otherwise, the key would be treated as a shortcut
    return true;
}
