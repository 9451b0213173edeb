#include "ide/build/SecondTimeProgram.h"

#include "ide/chip/BinFile.h"
#include "ide/chip/ConfigObject.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>

// Bits that the word does not have count as 0.
static int ValueOf(const _CfgNode &field, const TConfigObject &chip, int configValue) {
    int value = 0;
    for (int bit = field.StartBit + field.BitCount - 1; bit >= field.StartBit; --bit)
        value = value * 2 + (bit < std::min(chip.SYSCFGSize, 31) ? configValue >> bit & 1 : 0);
    return value;
}

bool IsSecondTimeProgram(const TConfigObject &chip, int configValue) {
    static const QStringList names{"nReuse", "REUSE", "REUSEn"};
    const auto field = std::ranges::find_if(
        chip.ConfigBits, [](const _CfgNode &node) { return names.contains(node.Name, Qt::CaseInsensitive); });
    if (field == chip.ConfigBits.end()) return false;
    const int value = ValueOf(*field, chip, configValue);
    const auto option = std::ranges::find(field->Options, value, &_CfgOption::Value);
    return option != field->Options.end() && option->Text.contains("Second time program");
}

QString GetReuseRomSizeOption(const TConfigObject &chip, int configValue) {
    if (!IsSecondTimeProgram(chip, configValue)) return {};
    return QString("--romsize %1*65535").arg(chip.ReuseMaxAddress);
}

int GetRomSizeFromChipCfg(const QString &path) {
    for (const QString &untrimmed : ReadLines(path, 0).value_or(QStringList())) {
        const QString line = Trimmed(untrimmed);
        if (!line.startsWith("ROM:")) continue;
        const QString size = line.mid(std::max<qsizetype>(line.indexOf("size = $"), 0));
        const qsizetype start = size.indexOf('$') + 1, end = size.indexOf(',');
        return end < 0 ? 0 : TBinFile::HexTextToInt(QStringView(size).mid(start, end - start));
    }
    return 0;
}
