#pragma once

#include <QString>
#include <QStringList>

#include <map>

using TChipMap = std::map<QString, QString>; // case-sensitive

// The brand under which the IDE and the chips are sold: its name, its icon, its languages, and the original
// chip behind each chip of the brand.
class TUiProcess {
public:
    QString ID = "Velmor";
    QString Icon = "Velmor.ico";           // in the program folder
    QString ChipListName = "Chiplist.ini"; // in the program folder
    QString ApTitle = "Zentra_IDE";
    QString CopyRight;
    QStringList SeriesNames; // the series of the brand in alphabetical order
    bool IsOwnBrand = true;  // false: another company sells the chips under its own brand
    bool SupportEnglish = true, SupportZhTw = true, SupportZhCn = true;
    bool SupportCProject = true;
    TChipMap SeriesMap; // from a series of the brand to the original series
    TChipMap ChipMap;   // from a chip of the brand to the original chip

    TUiProcess();

    // If the file is missing, these functions return false. If it is damaged, they also show a message.
    bool LoadUi(const QString &path); // also installs the chip list of the brand
    bool LoadChipMap(const QString &path);

    QString GetMappedChip(const QString &chip) const;     // returns the original chip, or "" if there is none
    QString EffectiveChipName(const QString &chip) const; // returns the original chip, or the chip itself
};
