#pragma once

#include <QTextDocument>

// Qt takes a hint for HTML when it finds a tag, and source has some: "if (low < i && a > 3)".
inline QString PlainHint(const QString &text) {
    return Qt::mightBeRichText(text) ? Qt::convertFromPlainText(text) : text;
}
