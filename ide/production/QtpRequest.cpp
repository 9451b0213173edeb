#include "ide/production/QtpRequest.h"

#include "ide/chip/ChipFamily.h"
#include "ide/production/ImageOptions.h"
#include "platform/Paths.h"
#include "platform/Text.h"

#include <algorithm>

static const QString OptionLine = "[ %1 ] : %2";

TQtpImage QtpImageOfHexFile(const QString &path, const TConfigObject &chip, int configValue) {
    const int field = ProtectField(chip, configValue);
    return {path, CheckSumOfHexFile(path, chip),
            field >= 0 && (HasLongDeviceId(chip) ? field : 1 - field) > 0,
            ChosenOptions(chip, configValue, OptionLine)};
}

// Returns true for chips that can only be programmed once. They have a P in their name, belong to the Jolo02
// line, or have a short device ID.
static bool IsPType(const TConfigObject &chip) {
    return chip.ChipName.mid(1, 1) == "P" || chip.ChipName.mid(4, 1) == "P" || IsJolo02Line(chip.ChipName) ||
           !HasLongDeviceId(chip);
}

int BlankConfigValue(const TConfigObject &chip) { return IsPType(chip) ? 0xFFFF : 0; }

TQtpImage BlankQtpImage(const QString &hexFile, const QString &checkSum, const TConfigObject &chip) {
    const int config = BlankConfigValue(chip), field = ProtectField(chip, config);
    return {hexFile, checkSum, field >= 0 && (IsPType(chip) ? 1 - field : field) > 0,
            ChosenOptions(chip, config, OptionLine)};
}

QString _QtpFormData::Error() const {
    const QString frequency = Trimmed(WorkFrequ);
    const bool isNumber =
        std::ranges::all_of(frequency, [](QChar c) { return c == u'.' || (c >= u'0' && c <= u'9'); });
    if (!isNumber && frequency.compare("default", Qt::CaseInsensitive) != 0)
        return "Working frequence is not a valid value !";
    return Image.HexFile.isEmpty() ? "Error! no file had been selected !" : "";
}

QList<TCellText> _QtpFormData::Cells() const {
    QList<TCellText> cells{{5, 2, Image.HexFile}, {6, 6, Application},  {7, 4, Image.CheckSum},
                           {18, 1, ChipName},     {2, 2, CustomerName}, {2, 4, CustomerTel},
                           {3, 2, CodeNo},        {3, 4, DicePKG},      {6, 2, WorkVoltage},
                           {6, 4, WorkFrequ},     {7, 2, ScrollCode},   {7, 5, Image.IsProtected ? "V" : ""},
                           {10, 2, DataTableVer}, {10, 4, ApNodeVer}};
    // If one of these texts is empty, its cell keeps the text from the form.
    if (!Image.SystemConfig.isEmpty()) cells << TCellText{9, 1, Image.SystemConfig.join('\n') + "\n"};
    if (!DiceTray.isEmpty()) cells << TCellText{4, 1, "Label on dice tray:\n" + DiceTray + "\n"};
    if (!Other.isEmpty()) cells << TCellText{11, 1, "Others:\n" + Other + "\n"};
    return cells;
}

QString _QtpFormData::DocumentPath() const { return WithExtension(Image.HexFile, {}) + "_QTP.docx"; }
