#include "platform/Text.h"

#include <algorithm>

static bool IsBlank(QChar c) { return c <= QChar(' '); }

QString TrimmedLeft(const QString &text) {
    return text.mid(std::find_if_not(text.begin(), text.end(), IsBlank) - text.begin());
}

QString Trimmed(const QString &text) {
    QString trimmed = TrimmedLeft(text);
    while (!trimmed.isEmpty() && IsBlank(trimmed.back()))
        trimmed.chop(1);
    return trimmed;
}

QString WithoutControlCharacters(QString text) {
    return text.removeIf([](QChar c) { return c.category() == QChar::Other_Control; });
}
