#pragma once

#include <QColor>

// A colour as the settings files keep it: 0x00BBGGRR, a system colour (0x80000000 and its index), or none.
using TColor = qint32;

constexpr TColor SystemColor(int index) { return TColor(0x80000000u | unsigned(index)); }

constexpr TColor clNone = 0x1FFFFFFF; // no colour of its own: the one beneath shows
constexpr TColor clWindow = SystemColor(5);
constexpr TColor clWindowText = SystemColor(8);
constexpr TColor clHighlight = SystemColor(13);
constexpr TColor clBtnFace = SystemColor(15);
constexpr TColor clBlack = 0, clWhite = 0xFFFFFF, clGreen = 0x008000, clFuchsia = 0xFF00FF;

// Invalid for clNone.
QColor ToQColor(TColor color);
TColor ToTColor(const QColor &color);
QColor Mix(const QColor &a, const QColor &b, double part); // so much of b

// Colours are chosen for white paper. On a dark desktop the page is dark: there dark text is shown light, a
// light background dark, and white as the page itself. The desktop's highlight colour, which key words have,
// may be too light for white paper: as text it is shown darker there. What is stored stays as it is.
bool IsDark(TColor ground);
QColor ShownText(const QColor &color);
QColor ShownBackground(const QColor &color);
// Fits the icons, hints and links to a light or dark desktop. Call this at the start and after each change of
// the desktop's colours.
void UseDesktopColors();
