#include "ide/shell/Shortcut.h"

#include <algorithm>

namespace {

// Each row is a range of keys with consecutive numbers, both in Qt and in the settings file: the first key in
// Qt, its code in the file, and the number of keys.
const struct {
    Qt::Key First;
    int Code, Count;
} Keys[] = {
    {Qt::Key_0, '0', 10},           {Qt::Key_A, 'A', 26},          {Qt::Key_F1, 0x70, 24},
    {Qt::Key_Backspace, 0x08, 1},   {Qt::Key_Tab, 0x09, 1},        {Qt::Key_Return, 0x0D, 1},
    {Qt::Key_Enter, 0x0D, 1},       {Qt::Key_Escape, 0x1B, 1},     {Qt::Key_Space, 0x20, 1},
    {Qt::Key_PageUp, 0x21, 2},      {Qt::Key_End, 0x23, 1},        {Qt::Key_Home, 0x24, 1},
    {Qt::Key_Left, 0x25, 4},        {Qt::Key_Insert, 0x2D, 2},     {Qt::Key_Semicolon, 0xBA, 1},
    {Qt::Key_Equal, 0xBB, 1},       {Qt::Key_Comma, 0xBC, 4},      {Qt::Key_QuoteLeft, 0xC0, 1},
    {Qt::Key_BracketLeft, 0xDB, 3}, {Qt::Key_Apostrophe, 0xDE, 1},
};

const struct {
    Qt::KeyboardModifier Modifier;
    int Bit;
} Modifiers[] = {{Qt::ShiftModifier, 0x2000}, {Qt::ControlModifier, 0x4000}, {Qt::AltModifier, 0x8000}};

} // namespace

quint16 ShortcutNumber(QKeyCombination shortcut) {
    int number = 0;
    for (auto &keys : Keys) {
        const int offset = shortcut.key() - keys.First;
        if (offset >= 0 && offset < keys.Count) number = keys.Code + offset;
    }
    if (number == 0) return 0;
    for (auto &modifier : Modifiers)
        if (shortcut.keyboardModifiers() & modifier.Modifier) number |= modifier.Bit;
    return static_cast<quint16>(number);
}

QKeyCombination ShortcutOfNumber(quint16 number) {
    int code = number & 0xFF;
    auto keys = std::find_if(std::begin(Keys), std::end(Keys),
                             [code](auto &run) { return code >= run.Code && code < run.Code + run.Count; });
    if (keys == std::end(Keys)) return Qt::Key(0);
    Qt::KeyboardModifiers modifiers;
    for (auto &modifier : Modifiers)
        if (number & modifier.Bit) modifiers |= modifier.Modifier;
    return QKeyCombination(modifiers, Qt::Key(keys->First + code - keys->Code));
}
