#include "platform/controls/FocusKeeper.h"

#include <QGuiApplication>
#include <QThread>
#include <QWindow>

#include <algorithm>
#include <cstdlib>

#include <xcb/xcb.h>

namespace {

// Remembers the window that has the keyboard focus until the dialog disappears, and then deletes itself.
class TFocusKeeper : public QObject {
public:
    TFocusKeeper(QWindow &dialog, bool isStarting) : QObject(&dialog), m_Dialog(dialog) {
        const auto *x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
        m_Server = x11 ? x11->connection() : nullptr;
        if (!m_Server) {
            deleteLater();
            return;
        }
        m_Previous = FocusedWindow();
        // After the first message, the desktop gives the focus to the main window, and not to the terminal in
        // which the user has started the IDE.
        if (isStarting && !IsInThisProgram(m_Previous)) m_Previous = XCB_NONE;
        connect(qApp, &QGuiApplication::focusWindowChanged, this, [this](const QWindow *window) {
            // If the user goes to another program, its window may cover the previous one.
            if (!window && !IsInThisProgram(FocusedWindow())) m_Previous = XCB_NONE;
        });
        connect(&dialog, &QWindow::visibleChanged, this, [this](bool isVisible) {
            if (isVisible) return;
            if (m_Previous != XCB_NONE && FocusedWindow() == m_Dialog.winId()) ReturnFocus();
            m_Previous = XCB_NONE; // the same dialog may open again before this object is deleted
            deleteLater();
        });
    }

private:
    xcb_window_t FocusedWindow() const {
        auto *reply = xcb_get_input_focus_reply(m_Server, xcb_get_input_focus(m_Server), nullptr);
        const xcb_window_t window = reply ? reply->focus : xcb_window_t(XCB_NONE);
        std::free(reply);
        return window;
    }

    static bool IsInThisProgram(xcb_window_t id) {
        return std::ranges::any_of(QGuiApplication::topLevelWindows(), [=](const QWindow *window) {
            return window->handle() && window->winId() == id;
        });
    }

    // Waits until the server has handled a request, and ignores errors: the previous window may be closed.
    void Finish(xcb_void_cookie_t request) const { std::free(xcb_request_check(m_Server, request)); }

    void FocusPrevious() const {
        Finish(xcb_set_input_focus_checked(m_Server, XCB_INPUT_FOCUS_PARENT, m_Previous, XCB_CURRENT_TIME));
        // XFCE moves the focus with the time of the last event that it has received. The X server ignores
        // this if the time is before our own request. Appending nothing to a property sends XFCE a newer
        // event.
        Finish(xcb_change_property_checked(m_Server, XCB_PROP_MODE_APPEND, m_Previous, XCB_ATOM_WM_CLASS,
                                           XCB_ATOM_STRING, 8, 0, nullptr));
    }

    void ReturnFocus() const {
        FocusPrevious();
        // MATE moves the focus when the dialog disappears, even if the dialog no longer has it.
        Finish(xcb_unmap_window_checked(m_Server, m_Dialog.winId()));
        QThread::msleep(20);
        FocusPrevious();
    }

    const QWindow &m_Dialog;
    xcb_connection_t *m_Server;
    xcb_window_t m_Previous = XCB_NONE; // the window that had the focus when the dialog opened
};

} // namespace

void ReturnFocusAfter(QWindow &dialog, bool isStarting) { new TFocusKeeper(dialog, isStarting); }
