#include "ide/settings/ui/HighlighterColors.h"

#include "platform/IniFile.h"
#include "platform/controls/SynHighlighter.h"

#include <QFileInfo>

void SetStandardColors(TSynCustomHighlighter &highlighter) {
    static const struct {
        const char *Attribute;
        TColor Foreground;
        TFontStyles Style;
    } colors[] = {{"Comment", clGreen, {}},
                  {"Comments", clGreen, {}},
                  {"Direc", clGreen, {}},
                  {"Key", clHighlight, fsBold},
                  {"Number", clFuchsia, {}}};
    for (TSynHighlighterAttributes *attribute : highlighter.Attributes())
        for (const auto &[name, foreground, style] : colors)
            if (attribute->Name() == name) {
                attribute->SetForeground(foreground);
                attribute->SetStyle(style);
            }
}

void SetFactoryColors(TSynCustomHighlighter &highlighter) {
    for (TSynHighlighterAttributes *attribute : highlighter.Attributes()) {
        attribute->SetStyle({});
        attribute->SetForeground(clNone);
        attribute->SetBackground(clWhite);
    }
    SetStandardColors(highlighter);
}

static const std::pair<const char *, TFontStyle> Styles[] = {{"StylefsBold", fsBold},
                                                             {"StylefsItalic", fsItalic},
                                                             {"StylefsUnderline", fsUnderline},
                                                             {"StylefsStrikeOut", fsStrikeOut}};

void LoadColors(TSynCustomHighlighter &highlighter, const QString &path) {
    if (!QFileInfo::exists(path)) return;
    const TIniFile file(path);
    for (TSynHighlighterAttributes *attribute : highlighter.Attributes()) {
        const QString section = attribute->Name();
        attribute->SetBackground(file.ReadInteger(section, "Background", clNone));
        attribute->SetForeground(file.ReadInteger(section, "Foreground", clNone));
        TFontStyles style;
        for (const auto &[key, part] : Styles)
            style.setFlag(part, file.ReadInteger(section, key, 0) != 0);
        attribute->SetStyle(style);
    }
}

bool SaveColors(const TSynCustomHighlighter &highlighter, const QString &path) {
    TIniFile file(path);
    for (const TSynHighlighterAttributes *attribute : highlighter.Attributes()) {
        const QString section = attribute->Name();
        file.WriteInteger(section, "Background", attribute->Background());
        file.WriteInteger(section, "Foreground", attribute->Foreground());
        for (const auto &[key, part] : Styles)
            file.WriteBool(section, key, attribute->Style().testFlag(part));
    }
    return file.Save();
}
