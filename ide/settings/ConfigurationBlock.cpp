#include "ide/settings/ConfigurationBlock.h"

#include "ide/chip/ConfigObject.h"
#include "platform/Numbers.h"

#include <QDateTime>

static const QString Begin = ";/*Information", End = ";Information_End*/";

static QStringList ConfigurationLines(const TConfigObject &chip, int configValue) {
    qsizetype width = 0;
    for (const _CfgNode &field : chip.ConfigBits)
        width = std::max(width, field.Name.size());
    const QString line = ";     %1   %2";
    return ChosenOptions(chip, configValue, line, width)
           << line.arg(QString("Value").leftJustified(width), "0x" + HexText(configValue, 4));
}

QStringList ConfigurationBlock(const TConfigObject &chip, int configValue, const QStringList &versions,
                               const QDateTime &now) {
    QStringList lines{Begin, now.toString("';Date:'yyyy/M/d' Time:'HH:mm"), ";", ";VersionList{"};
    for (const QString &version : versions)
        lines << ";   " + version;
    lines << ";}VersionList"
          << ";"
          << ";Project_Config{";
    lines += ConfigurationLines(chip, configValue);
    return lines << ";}Project_Config" << End;
}

std::optional<int> LengthOfConfigurationBlock(const QStringList &source) {
    auto is = [&](int line, const QString &text) {
        return source.value(line).compare(text, Qt::CaseInsensitive) == 0;
    };
    if (!is(0, Begin)) return 0;
    for (int line = 1; line < source.size(); ++line) {
        if (is(line, End)) return line + 1;
        if (!source[line].isEmpty() && !source[line].startsWith(';')) break;
    }
    return {};
}
