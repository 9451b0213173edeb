#include "platform/controls/Fonts.h"

#include <QApplication>
#include <QPainter>

#include <gtest/gtest.h>

static QImage Draw(const QString &font) {
    QImage image(40, 40, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    QFont letters(font);
    letters.setPixelSize(32);
    painter.setFont(letters);
    painter.drawText(image.rect(), Qt::AlignCenter, "骨"); // this character looks different in each region
    return image;
}

TEST(Fonts, ChineseCharactersFollowUserLanguage) {
    const QFont before = QApplication::font();
    EXPECT_EQ(Draw(InstalledFont("DejaVu Sans Mono")), Draw("Noto Sans CJK SC"));
    EXPECT_NE(Draw("Noto Sans CJK JP"), Draw("Noto Sans CJK SC"));
    for (auto [language, region] : {std::pair(1, "SC"), {2, "TC"}}) {
        SetFontsForLanguage(unsigned(language));
        EXPECT_EQ(QApplication::font().family(), QString("Noto Sans CJK ") + region);
        EXPECT_EQ(InstalledFont("no such font"), QString("Noto Sans Mono CJK ") + region);
        EXPECT_EQ(InstalledFont("DejaVu Sans Mono"), "DejaVu Sans Mono");
    }
    SetFontsForLanguage(0);
    EXPECT_EQ(QFontInfo(QApplication::font()).family(), QFontInfo(before).family());
}

TEST(Fonts, MissingFontIsReplacedByMonospaceFont) {
    const QString font = InstalledFont("no such font");
    EXPECT_TRUE(QFontInfo(font).fixedPitch());
    EXPECT_EQ(Draw(font), Draw("Noto Sans CJK SC"));
    EXPECT_TRUE(QFontInfo(MonospaceFont(QFont("DejaVu Sans"))).fixedPitch())
        << "the desktop may call a proportional font monospace";
}

TEST(Fonts, MonospaceFontsMayHaveWideChineseCharacters) {
    const QStringList fonts = MonospaceFonts();
    EXPECT_TRUE(fonts.contains("DejaVu Sans Mono") && fonts.contains("Noto Sans Mono CJK SC"));
    EXPECT_FALSE(fonts.contains("DejaVu Sans") || fonts.contains("Noto Sans CJK SC"));
}
