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

static bool IsLetterRelease(const QEvent &event) {
    return event.type() == QEvent::KeyRelease &&
           !static_cast<const QKeyEvent &>(event).text().trimmed().isEmpty();
}

bool TKeyPause::eventFilter(QObject *watched, QEvent *event) {
    if (watched == &m_Window && event->type() == QEvent::WindowActivate) {
        if (!m_FirstFocus) m_FirstFocus = m_Window.focusWidget();
        m_Pause.start();
    }
    if (!m_Pause.isActive() && IsLetterRelease(*event)) {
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
