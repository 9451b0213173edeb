#pragma once

class QWidget;
class QWindow;

// Returns the window of this program that has the keyboard focus, or null if the user is working in another
// program. Asks the X server: QGuiApplication::focusWindow() changes 100 ms late, and is also null while a
// menu closes or the user holds Alt+Tab.
QWindow *FocusedWindow();

// Raises a window without giving it the keyboard focus. On XFCE, QWidget::raise() would do both, and the keys
// that the user types in the source file would change the LCD panel.
void RaiseWithoutFocus(QWidget &window);

// Call this before you remove the owner of a dialog. If the dialog has the keyboard focus when it disappears,
// the former owner gets it. Otherwise, the desktop would choose a window, such as an LCD editor or another
// program. isAway: the user is working in another program. On Wayland, this function does not move the focus.
void ReturnFocusAfter(QWindow &dialog, QWindow &owner, bool isAway);
