#pragma once

#include <QString>

// One text in each language. The program refers to the entries of a table by their index, so never change the
// order of the entries, and only add new entries at the end. In the tables, a comment such as "index 10"
// shows the index of the entry on its line.
struct TLanguageText {
    const char *English, *Simplified, *Traditional;
};

// Returns "" if the language or the index is unknown.
template <int Count> QString TextOf(const TLanguageText (&table)[Count], quint32 language, int index) {
    if (index < 0 || index >= Count) return {};
    switch (language) {
    case 0:
        return QString::fromUtf8(table[index].English);
    case 1:
        return QString::fromUtf8(table[index].Simplified);
    case 2:
        return QString::fromUtf8(table[index].Traditional);
    default:
        return {};
    }
}
