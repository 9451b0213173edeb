#pragma once

#include "platform/controls/Color.h"

#include <QStyleOptionViewItem>

// The colour of an item's text. So that it can be read in the selection too, that is pale there.
inline void SetItemColor(QStyleOptionViewItem &option, const QColor &color) {
    option.palette.setColor(QPalette::Text, ShownText(color));
    option.palette.setColor(QPalette::HighlightedText, color.darker(120));
    option.palette.setColor(QPalette::Highlight, option.palette.color(QPalette::Highlight).lighter(200));
}
