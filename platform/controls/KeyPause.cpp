#include "platform/controls/KeyPause.h"

#include <QApplication>
#include <QToolTip>
#include <QWidget>

TKeyPause::TKeyPause(QWidget &window, const QString &hint) : m_Window(window), m_Hint(hint) {
    m_Pause.setSingleShot(true);
    m_Pause.setInterval(1000);
    connect(&m_Pause, &QTimer::timeout, [] { QToolTip::hideText(); });
    qApp->installEventFilter(this); // goes with the object
}

bool TKeyPause::eventFilter(QObject *watched, QEvent *event) {
    if (watched == &m_Window && event->type() == QEvent::WindowActivate) m_Pause.start();
    const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::ShortcutOverride;
    if (!isKey || !m_Pause.isActive()) return false;
    m_Pause.start();
    const QWidget *button = m_Window.focusWidget() ? m_Window.focusWidget() : &m_Window;
    QToolTip::showText(button->mapToGlobal(button->rect().bottomLeft()), m_Hint, &m_Window);
    event->accept(); // else a shortcut would have it
    return true;
}
