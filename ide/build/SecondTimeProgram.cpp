#include "ide/build/SecondTimeProgram.h"

#include "ide/chip/BinFile.h"
#include "ide/chip/ConfigObject.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>

bool IsSecondTimeProgram(const TConfigObject &chip, int configValue) {
    static const QStringList names{"nReuse", "REUSE", "REUSEn"};
    const int bits = (1 << std::clamp(chip.SYSCFGSize, 0, 30)) - 1; // all bits of the configuration word
    return std::ranges::any_of(chip.ConfigBits, [&](const _CfgNode &field) {
        if (!names.contains(field.Name, Qt::CaseInsensitive)) return false;
        const _CfgOption *option = field.OptionOf(field.ValueIn(configValue & bits));
        return option && option->Text.contains("Second time program");
    });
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
