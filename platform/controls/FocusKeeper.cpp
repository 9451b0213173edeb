#include "platform/controls/FocusKeeper.h"

#include <QGuiApplication>
#include <QPointer>
#include <QTimer>
#include <QWidget>
#include <QWindow>

#include <cstdlib>

#include <xcb/xcb.h>

// Returns null on Wayland.
static xcb_connection_t *Server() {
    const auto *x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    return x11 ? x11->connection() : nullptr;
}

QWindow *FocusedWindow() {
    xcb_connection_t *server = Server();
    if (!server) return QGuiApplication::focusWindow();
    auto *reply = xcb_get_input_focus_reply(server, xcb_get_input_focus(server), nullptr);
    const xcb_window_t id = reply ? reply->focus : xcb_window_t(XCB_NONE);
    std::free(reply);
    for (QWindow *window : QGuiApplication::topLevelWindows())
        if (window->handle() && window->winId() == id) return window;
    return nullptr;
}

// Moves the keyboard focus to a window without raising it.
static void Focus(const QWindow &window) {
    xcb_connection_t *server = Server();
    if (!server) return;
    const auto id = xcb_window_t(window.winId());
    xcb_set_input_focus(server, XCB_INPUT_FOCUS_PARENT, id, XCB_CURRENT_TIME);
    // XFCE moves the focus with the time of the last event that it has received. The X server ignores this if
    // the time is before our own request. Appending nothing to a property sends XFCE a newer event.
    xcb_change_property(server, XCB_PROP_MODE_APPEND, id, XCB_ATOM_WM_CLASS, XCB_ATOM_STRING, 8, 0, nullptr);
}

namespace {

// Deletes itself when the dialog disappears.
class TFocusKeeper : public QObject {
public:
    TFocusKeeper(QWindow &dialog, QWindow &owner, bool isAway)
        : QObject(&dialog), m_Dialog(dialog), m_pOwner(&owner), m_WasAway(isAway) {
        connect(qApp, &QGuiApplication::focusWindowChanged, this,
                [this](const QWindow *window) { window ? m_NoFocus.stop() : m_NoFocus.start(50); });
        m_NoFocus.callOnTimeout([this] {
            m_WasAway |= !FocusedWindow();
            if (m_WasAway) m_NoFocus.stop();
        });
        connect(&dialog, &QWindow::visibleChanged, this, [this](bool isVisible) {
            if (isVisible) return;
            if (m_pOwner && FocusedWindow() == &m_Dialog) ReturnFocus();
            m_pOwner = nullptr; // the same dialog may open again before this object is deleted
            deleteLater();
        });
    }

private:
    void ReturnFocus() const {
        Focus(*m_pOwner);
        if (!m_WasAway) return; // raising the owner would only cover the LCD editor
        // The window of the other program may cover the owner. XFCE only raises the owner correctly after the
        // dialog has disappeared.
        QTimer::singleShot(100, m_pOwner, [owner = m_pOwner] {
            const QWindow *focused = FocusedWindow();
            if (!focused) return;
            owner->raise(); // KDE ignores requestActivate(), because the owner is already active
            if (focused == owner) owner->requestActivate(); // otherwise, another dialog has opened
        });
    }

    const QWindow &m_Dialog;
    QPointer<QWindow> m_pOwner;
    // Runs while Qt reports no focus window, until it is clear that the user is in another program. Qt also
    // reports none while the user holds Alt+Tab.
    QTimer m_NoFocus;
    bool m_WasAway; // true if the user has worked in another program while the dialog was open
};

// Prevents a window from getting the keyboard focus for 200 ms, unless the user clicks on it. Deletes itself.
class TFocusRefusal : public QTimer {
public:
    explicit TFocusRefusal(QWindow &window) : QTimer(&window), m_Window(window) {
        setObjectName("FocusRefusal");
        window.setFlag(Qt::WindowDoesNotAcceptFocus);
        window.installEventFilter(this);
        callOnTimeout([this] { End(); });
        start(200);
    }
    bool eventFilter(QObject *, QEvent *event) override {
        if (event->type() == QEvent::MouseButtonPress) {
            End();
            m_Window.requestActivate();
        }
        return false;
    }

private:
    void End() {
        m_Window.removeEventFilter(this);
        m_Window.setFlag(Qt::WindowDoesNotAcceptFocus, false);
        deleteLater();
    }

    QWindow &m_Window;
};

} // namespace

void RaiseWithoutFocus(QWidget &window) {
    QWindow *handle = window.windowHandle();
    if (handle && !window.isActiveWindow()) {
        delete handle->findChild<QTimer *>("FocusRefusal"); // from an earlier call
        new TFocusRefusal(*handle);
    }
    window.raise();
}

void ReturnFocusAfter(QWindow &dialog, QWindow &owner, bool isAway) {
    new TFocusKeeper(dialog, owner, isAway);
}
