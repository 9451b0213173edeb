#pragma once

#include "platform/controls/Color.h"

#include <QStyleOptionViewItem>

// Sets the text colour of a list item. If the item is selected, the text is darker and the selection paler
// than usual, so that the text can be read.
inline void SetItemColor(QStyleOptionViewItem &option, const QColor &color) {
    option.palette.setColor(QPalette::Text, ShownText(color));
    option.palette.setColor(QPalette::HighlightedText, color.darker(120));
    option.palette.setColor(QPalette::Highlight,
                            Mix(option.palette.color(QPalette::Highlight), Qt::white, 0.8));
}
