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

// Desktops call their fonts "Sans Serif" and "monospace". Beside a substitute such a name would count as not
// installed.
static QString RealName(const QFont &font) { return QFontInfo(font).family(); }

// Qt decides at a font's first use which one lends it the letters that it lacks.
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

static bool IsColumnFont(const QString &font) {
    // Qt does not take a font for one when its Chinese letters are twice as wide.
    if (QFontDatabase::isFixedPitch(font)) return true;
    const QFontMetrics letters{QFont(font)};
    return QFontDatabase::writingSystems(font).contains(QFontDatabase::SimplifiedChinese) &&
           letters.horizontalAdvance('i') == letters.horizontalAdvance('W');
}

// Some desktops name a proportional font as their fixed one.
QString MonospaceFont(const QFont &ofDesktop) {
    const QString font = RealName(ofDesktop);
    return IsColumnFont(font) ? font : RealName(QFont("monospace"));
}

// A name that is not installed would be drawn in a proportional font. To look a name up takes its time, and
// each page asks for the same one.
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
    fonts.removeIf([](const QString &font) { return !IsColumnFont(font); });
    return fonts;
}
