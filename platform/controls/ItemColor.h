#pragma once

#include <QStyleOptionViewItem>

// The colour of an item's text. The selection keeps it, lighter on its dark ground.
inline void SetItemColor(QStyleOptionViewItem &option, const QColor &color) {
    option.palette.setColor(QPalette::Text, color);
    option.palette.setColor(QPalette::HighlightedText, color.lighter(185));
}
