#include "platform/controls/Fonts.h"

#include <QApplication>
#include <QFontDatabase>
#include <QFontInfo>
#include <QFontMetrics>
#include <QHash>
#include <QLocale>

static unsigned Language = 0;

static QString ChineseFont(const QString &kind) {
    const bool isTraditional =
        Language == 2 || (Language == 0 && QLocale().script() == QLocale::TraditionalHanScript);
    return "Noto Sans " + kind + (isTraditional ? "CJK TC" : "CJK SC");
}

// Returns the name of the font that is really used for a general name such as "Sans Serif", which desktops
// configure. WithChineseLetters() needs this name, because Qt would treat a general name that has a
// substitute as a font that is not installed.
static QString RealName(const QFont &font) { return QFontInfo(font).family(); }

// Adds a substitute that contains the Chinese characters which the font itself does not have, and returns the
// font's name. This must happen before the font is used for the first time, because Qt then decides where to
// find missing characters.
static QString WithChineseLetters(const QString &font) {
    if (QFont::substitutes(font).isEmpty()) QFont::insertSubstitution(font, ChineseFont(""));
    return font;
}

void UseFontsOf(unsigned language) {
    Language = language;
    static const QFont ofDesktop = QApplication::font();
    QFont font = ofDesktop;
    if (language != 0 && QFontDatabase::hasFamily(ChineseFont("")))
        font.setFamily(ChineseFont(""));
    else
        font.setFamily(WithChineseLetters(RealName(font)));
    QApplication::setFont(font);
}

static bool IsMonospace(const QString &font) {
    if (QFontDatabase::isFixedPitch(font)) return true;
    // Qt does not report a font as monospace if its Chinese characters are wider than its Latin letters.
    const QFontMetrics letters{QFont(font)};
    return QFontDatabase::writingSystems(font).contains(QFontDatabase::SimplifiedChinese) &&
           letters.horizontalAdvance('i') == letters.horizontalAdvance('W');
}

// On some desktops, a proportional font is configured as the monospace font.
QString MonospaceFont(const QFont &ofDesktop) {
    const QString font = RealName(ofDesktop);
    return IsMonospace(font) ? font : RealName(QFont("monospace"));
}

// Without this function, a font that is not installed would be replaced by a proportional one. The results
// are cached, because looking up a font is slow, and every editor asks for the same one.
QString InstalledFont(const QString &name) {
    static QHash<QString, bool> known;
    auto isInstalled = [](const QString &font) {
        if (!known.contains(font)) known[font] = QFontDatabase::hasFamily(font);
        return known[font];
    };
    if (isInstalled(name)) return WithChineseLetters(name);
    if (Language != 0 && isInstalled(ChineseFont("Mono "))) return ChineseFont("Mono ");
    return WithChineseLetters(MonospaceFont(QFontDatabase::systemFont(QFontDatabase::FixedFont)));
}

QStringList MonospaceFonts() {
    QStringList fonts = QFontDatabase::families();
    fonts.removeIf([](const QString &font) { return !IsMonospace(font); });
    return fonts;
}
