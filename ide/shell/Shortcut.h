#pragma once

#include <QKeyCombination>

// The settings file stores each shortcut as a number: the code of the key, plus 0x2000 for Shift, 0x4000 for
// Ctrl and 0x8000 for Alt. 0 means that there is no shortcut, or that the key has no code.
quint16 ShortcutNumber(QKeyCombination shortcut);
QKeyCombination ShortcutOfNumber(quint16 number); // Qt::Key(0) if there is no shortcut
