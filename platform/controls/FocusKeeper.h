#pragma once

class QWindow;

// Returns the window of this program that has the keyboard focus, or null if the user is working in another
// program. Asks the X server: QGuiApplication::focusWindow() changes 100 ms late, and is also null while a
// menu closes or the user holds Alt+Tab.
QWindow *FocusedWindow();

// Call this before you remove the owner of a dialog. If the dialog has the keyboard focus when it disappears,
// the former owner gets it. Otherwise, the desktop would choose a window, such as an LCD editor or another
// program. isAway: the user is working in another program. On Wayland, this function does not move the focus.
void ReturnFocusAfter(QWindow &dialog, QWindow &owner, bool isAway);
