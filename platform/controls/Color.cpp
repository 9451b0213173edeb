#include "platform/controls/Color.h"

#include <QGuiApplication>
#include <QPalette>

static QPalette::ColorRole RoleOfSystemColor(int index) {
    switch (index) {
    case 5:
        return QPalette::Base;
    case 7:
    case 8:
        return QPalette::Text;
    case 13:
        return QPalette::Highlight;
    case 14:
        return QPalette::HighlightedText;
    case 16:
        return QPalette::Dark;
    case 17:
        return QPalette::PlaceholderText;
    case 18:
        return QPalette::ButtonText;
    case 20:
        return QPalette::Light;
    case 23:
        return QPalette::ToolTipText;
    case 24:
        return QPalette::ToolTipBase;
    default:
        return QPalette::Button;
    }
}

QColor ToQColor(TColor color) {
    if (color == clNone) return {};
    if (color < 0) return QGuiApplication::palette().color(RoleOfSystemColor(color & 0xFF));
    return QColor(color & 0xFF, color >> 8 & 0xFF, color >> 16 & 0xFF);
}

TColor ToTColor(const QColor &color) {
    return color.isValid() ? color.red() | color.green() << 8 | color.blue() << 16 : clNone;
}
