#pragma once

#include <QString>

// One text in every language. The callers know an entry by its index, so entries keep their places.
struct TLanguageText {
    const char *English, *Simplified, *Traditional;
};

// Empty for an unknown language or index.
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
