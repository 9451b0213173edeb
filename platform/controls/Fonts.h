#pragma once

#include <QFont>
#include <QStringList>

// Sets the program's font. It depends on the user's language, because Chinese characters have different
// shapes in each region. 1: Simplified Chinese, 2: Traditional Chinese, 0: English. With 0, Chinese
// characters have the shapes of the desktop's language.
void UseFontsOf(unsigned language);

// Returns the name of the font if it is installed, otherwise the name of a monospace font.
QString InstalledFont(const QString &name);
// Returns the name of the desktop's fixed-width font, or of another monospace font if that one is
// proportional.
QString MonospaceFont(const QFont &ofDesktop);
// Returns the installed fonts whose Latin letters have the same width. Chinese characters may be wider.
QStringList MonospaceFonts();
