#include "segmira/PanelSettings.h"

#include "platform/IniFile.h"
#include "platform/Paths.h"

#include <QRegularExpression>

#include <algorithm>

static const QString Section = "others";

static QString SettingsFile() { return SettingsPath("_LCDED_.INI"); }

static void Store(const QString &key, const QString &value) {
    TIniFile file(SettingsFile());
    file.WriteString(Section, key, value);
    (void)file.Save(); // a lost setting is not worth a message
}

static QList<int> Numbers(const QString &text) {
    static const QRegularExpression between("[, ]+");
    QList<int> numbers;
    for (const QString &part : text.split(between, Qt::SkipEmptyParts))
        numbers << part.toInt();
    return numbers;
}

TPanelSettings TPanelSettings::Load() {
    const TIniFile file(SettingsFile());
    const auto read = [&](const QString &key) {
        return file.ReadString(Section, key).section(" //", 0, 0).trimmed(); // a comment may follow the value
    };
    TPanelSettings settings;
    const QList<int> sides = Numbers(read("MAINWIN_RECT"));
    if (sides.value(2) != sides.value(0))
        settings.Window = {QPoint(sides.value(0), sides.value(1)), QPoint(sides.value(2), sides.value(3))};
    const QString patterns = read("PATFILE");
    settings.PatternFile = JoinPath(ProgramFolder(), patterns.isEmpty() ? "PROBEQ.PAT" : patterns);
    const QList<int> widths = Numbers(read("LCD_DATA_WND_COLUMN_WIDTH")).mid(0, 8);
    std::transform(widths.begin(), widths.end(), settings.ColumnWidths.begin(),
                   [](int width) { return std::clamp(width, 20, 256); });
    settings.IsBinary = read("LCD_DATA_WND_IMAGE_MODE") == "1";
    return settings;
}

void TPanelSettings::StoreWindow() const {
    Store(
        "MAINWIN_RECT",
        QString("%1,%2,%3,%4").arg(Window.left()).arg(Window.top()).arg(Window.right()).arg(Window.bottom()));
}

void TPanelSettings::StorePatternFile() const { Store("PATFILE", PatternFile); }

void TPanelSettings::StoreColumnWidths(int count) const {
    QStringList widths;
    for (int i = 0; i < count; ++i)
        widths << QString::number(ColumnWidths[i]);
    Store("LCD_DATA_WND_COLUMN_WIDTH", widths.join(","));
}

void TPanelSettings::StoreIsBinary() const { Store("LCD_DATA_WND_IMAGE_MODE", IsBinary ? "1" : "0"); }
