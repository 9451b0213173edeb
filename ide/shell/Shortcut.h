#pragma once

#include <QKeyCombination>

// The settings file holds a shortcut as a number: the key's code in the low byte, 0x2000 for Shift, 0x4000
// for Ctrl, 0x8000 for Alt; 0 is none. A key without such a code gives 0.
quint16 ShortcutNumber(QKeyCombination shortcut);
QKeyCombination ShortcutOfNumber(quint16 number); // Qt::Key(0) for none
