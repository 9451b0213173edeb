#pragma once

class QWidget;

// Does to the window what another program asked for: show, hide, restore, bring to front, close; see
// ProgramLink.h. False when the message is none of these.
bool CarryOutWindowMessage(QWidget &window, unsigned message);

// A function key that was pressed in another program: runs the window's command for it, unless a question is
// open.
void PressFunctionKey(QWidget &window, unsigned key);
