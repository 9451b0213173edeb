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

// Returns the name of the font that is really used. Desktops often configure a general name such as "Sans
// Serif", which cannot be passed to WithChineseLetters(): Qt would treat a general name that has a substitute
// as a font that is not installed.
static QString RealName(const QFont &font) { return QFontInfo(font).family(); }

// Adds a substitute font for the Chinese characters that "font" does not contain, and returns "font".
// Call this before the font is used for the first time, because that is when Qt decides where to find
// missing characters.
static QString WithChineseLetters(const QString &font) {
    if (QFont::substitutes(font).isEmpty()) QFont::insertSubstitution(font, ChineseFont(""));
    return font;
}

void SetFontsForLanguage(unsigned language) {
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

// The desktop's font has to be checked, because some desktops configure a proportional font as their
// monospace font.
QString MonospaceFont(const QFont &ofDesktop) {
    const QString font = RealName(ofDesktop);
    return IsMonospace(font) ? font : RealName(QFont("monospace"));
}

// Qt would replace a font that is not installed by a proportional font, so this function chooses a monospace
// font. The results of the search are cached, because looking up a font is slow, and every editor asks for
// the same font.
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
