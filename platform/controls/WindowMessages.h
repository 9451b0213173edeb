#pragma once

class QWidget;

// Carries out a message from another program: shows, hides, restores or closes the window, or brings it to
// the front. See ProgramLink.h. Does not close the window while a modal dialog is open. Returns false if the
// message asks for something else.
bool CarryOutWindowMessage(QWidget &window, unsigned message);

// Runs the window's command for a function key that was pressed in another window or program. "key" is 112
// for F1 to 123 for F12. Does nothing while a modal dialog is open.
void PressFunctionKey(QWidget &window, unsigned key);
