#pragma once

#include <QKeyCombination>

// The settings file contains each shortcut as a number. The low byte is the code of the key. 0x2000 is added
// for Shift, 0x4000 for Ctrl and 0x8000 for Alt. 0 means no shortcut, or a key without a code.
quint16 ShortcutNumber(QKeyCombination shortcut);
QKeyCombination ShortcutOfNumber(quint16 number); // Qt::Key(0) if there is none
