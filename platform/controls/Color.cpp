#include "platform/controls/Color.h"

#include <QGuiApplication>
#include <QIcon>
#include <QPalette>

#include <algorithm>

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

bool IsDark(TColor color) { return qGray(ToQColor(color).rgb()) < 128; }

QColor Mix(const QColor &a, const QColor &b, double part) {
    const auto mix = [part](int x, int y) { return int(x + (y - x) * part); };
    return QColor(mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue()));
}

// Makes a colour darker if its brightness is above "gray" (0 to 255). Red, green and blue are reduced by the
// same amount, so that a pale colour keeps its hue.
static QColor Darkened(const QColor &color, int gray) {
    const int less = std::max(qGray(color.rgb()) - gray, 0);
    const auto darker = [less](int part) { return std::max(part - less, 0); };
    return QColor(darker(color.red()), darker(color.green()), darker(color.blue()));
}

QColor ShownText(const QColor &color) {
    constexpr double light = 170;
    const int gray = qGray(color.rgb());
    if (!IsDark(clWindow)) return color == ToQColor(clHighlight) ? Darkened(color, 80) : color;
    if (gray >= light) return color;
    return color == Qt::black ? ToQColor(clWindowText) : Mix(color, Qt::white, (light - gray) / (255 - gray));
}

QColor ShownBackground(const QColor &color) {
    constexpr int dark = 48;
    if (!IsDark(clWindow)) return color;
    return color == Qt::white ? ToQColor(clWindow) : Darkened(color, dark);
}

void UseDesktopColors() {
    QIcon::setThemeSearchPaths({"/usr/share/icons"});
    QIcon::setThemeName(IsDark(clBtnFace) ? "breeze-dark" : "breeze");
    // On some dark desktops, the placeholder texts of empty fields are black and cannot be read.
    QColor hint = ToQColor(clWindowText);
    hint.setAlpha(128);
    QPalette palette = QGuiApplication::palette();
    palette.setColor(QPalette::PlaceholderText, hint);
    palette.setColor(QPalette::Link, IsDark(clBtnFace) ? Mix(Qt::blue, Qt::white, 0.7) : QColor(Qt::blue));
    QGuiApplication::setPalette(palette);
}
