#pragma once

#include <QTextDocument>

// Returns a tool tip that shows the text unchanged. Qt would treat a text as HTML if it contains something
// that looks like a tag, as this source code does: "if (low < i && a > 3)".
inline QString PlainToolTip(const QString &text) {
    return Qt::mightBeRichText(text) ? Qt::convertFromPlainText(text) : text;
}
