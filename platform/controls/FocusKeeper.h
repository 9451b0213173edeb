#pragma once

class QWindow;

// Call this before a dialog without an owner appears. When the dialog disappears, the window that has the
// keyboard focus now gets it back. Otherwise, XFCE and MATE would give the focus to the topmost window, such
// as an LCD editor. isStarting: the user has not yet worked in a window of this program.
//
// QWindow::requestActivate() would also raise the window, which could then cover the LCD editor. On Wayland,
// this function does nothing.
void ReturnFocusAfter(QWindow &dialog, bool isStarting);
