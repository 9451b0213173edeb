#pragma once

#include <QColor>

// A colour as it is stored in settings files: 0x00BBGGRR, 0x80000000 + index for a system colour, or clNone.
using TColor = qint32;

constexpr TColor SystemColor(int index) { return TColor(0x80000000u | unsigned(index)); }

constexpr TColor clNone = 0x1FFFFFFF; // not set: the normal text colour or background is used
constexpr TColor clWindow = SystemColor(5);
constexpr TColor clWindowText = SystemColor(8);
constexpr TColor clHighlight = SystemColor(13);
constexpr TColor clBtnFace = SystemColor(15);
constexpr TColor clBlack = 0, clWhite = 0xFFFFFF, clGreen = 0x008000, clFuchsia = 0xFF00FF;

// Returns an invalid colour for clNone.
QColor ToQColor(TColor color);
TColor ToTColor(const QColor &color);
// Returns a mixture of two colours. "part" is the share of b, from 0 to 1.
QColor Mix(const QColor &a, const QColor &b, double part);

// Returns true if the colour is dark. IsDark(clWindow) finds out whether the desktop has a dark theme.
bool IsDark(TColor color);
// Users choose colours that suit a white page. These functions return the colour that is shown instead. On a
// dark desktop, dark text is made lighter, light backgrounds are made darker, and white becomes the desktop's
// own background colour. On a light desktop, only text in the desktop's highlight colour, such as a keyword,
// is made darker, because this colour may be too light for a white page.
QColor ShownText(const QColor &color);
QColor ShownBackground(const QColor &color);
// Adapts the icons, the links and the placeholder texts of empty fields to a light or dark desktop. Call this
// when the program starts, and whenever the colours of the desktop change.
void UseDesktopColors();
