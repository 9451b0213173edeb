#pragma once

#include <QFont>
#include <QStringList>

// Sets the program's font for the user's language: 0 (English), 1 (Simplified Chinese) or 2 (Traditional
// Chinese). Chinese characters have different shapes in each region. With 0, they have the shapes of the
// desktop's language.
void SetFontsForLanguage(unsigned language);

// Returns the name of the font if it is installed, otherwise the name of a monospace font.
QString InstalledFont(const QString &name);
// Returns the name of the desktop's fixed-width font, or of another monospace font if the desktop's font
// is proportional.
QString MonospaceFont(const QFont &ofDesktop);
// Returns the installed fonts whose Latin letters have the same width. Chinese characters may be wider.
QStringList MonospaceFonts();
