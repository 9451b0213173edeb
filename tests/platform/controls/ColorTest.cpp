#include "platform/controls/ItemColor.h"

#include <QGuiApplication>
#include <QPalette>
#include <gtest/gtest.h>

#include <cmath>

// Returns the contrast of two colours, from 1 to 21. Text with a contrast of 4.5 or more is easy to read.
static double Contrast(const QColor &a, const QColor &b) {
    const auto luminance = [](const QColor &color) {
        const auto part = [](double value) {
            return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
        };
        return 0.2126 * part(color.redF()) + 0.7152 * part(color.greenF()) + 0.0722 * part(color.blueF());
    };
    const auto [dark, light] = std::minmax({luminance(a), luminance(b)});
    return (light + 0.05) / (dark + 0.05);
}

TEST(Color, KeywordsAreReadableInLightHighlightColour) {
    const QPalette before = QGuiApplication::palette();
    for (const char *highlight : {"#3DAEE9", "#308CC6", "#AED6F1", "#E95420", "#9AB87C"}) {
        QPalette light = before;
        light.setColor(QPalette::Highlight, highlight);
        QGuiApplication::setPalette(light);
        EXPECT_GT(Contrast(ShownText(ToQColor(clHighlight)), Qt::white), 4.5) << highlight;
        EXPECT_EQ(ShownText(Qt::yellow), Qt::yellow); // a colour that the user has chosen is not changed
    }
    QGuiApplication::setPalette(before);
}

TEST(Color, TextIsReadableOnDarkDesktop) {
    const QPalette before = QGuiApplication::palette();
    const QColor page(35, 38, 41), paleGreen(216, 240, 216);
    EXPECT_EQ(ShownText(Qt::blue), Qt::blue);
    EXPECT_EQ(ShownBackground(paleGreen), paleGreen);

    QPalette dark(page);
    dark.setColor(QPalette::Base, page);
    QGuiApplication::setPalette(dark);
    for (const QColor &color :
         {QColor(Qt::black), QColor(Qt::red), QColor(Qt::blue), QColor("navy"), QColor("gray"),
          ToQColor(clGreen), ToQColor(clFuchsia), ToQColor(clHighlight)})
        for (const QColor &background : {page, ShownBackground(Qt::white), ShownBackground(paleGreen)})
            EXPECT_GT(Contrast(ShownText(color), background), 4.5)
                << color.name().toStdString() << " on " << background.name().toStdString();
    EXPECT_EQ(ShownBackground(Qt::white), page);
    UseDesktopColors();
    const QColor tabPage(65, 69, 74);
    EXPECT_GT(Contrast(QGuiApplication::palette().color(QPalette::Link), tabPage), 4.5);
    QGuiApplication::setPalette(before);
}

TEST(Color, ChangedValueIsReadableInASelectedRow) {
    for (const char *highlight : {"#3DAEE9", "#308CC6", "#15539E", "#12608A"}) {
        QStyleOptionViewItem row;
        row.palette.setColor(QPalette::Highlight, highlight);
        SetItemColor(row, Qt::red);
        const QColor text = row.palette.color(QPalette::HighlightedText);
        EXPECT_GT(Contrast(text, row.palette.color(QPalette::Highlight)), 3.9) << highlight;
    }
}
