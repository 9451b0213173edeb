#pragma once

#include <QFont>
#include <QStringList>

// Chinese letters look different in each country. The desktop shows those of its own language; from here on
// the program shows those of the language that its user chose.
void UseFontsOf(unsigned language);

// The font itself, or one for columns when it is not installed.
QString InstalledFont(const QString &name);
QString MonospaceFont(const QFont &ofDesktop); // that one, if it is fit
// Fonts whose Latin letters are all equally wide.
QStringList MonospaceFonts();
