#pragma once

#include <QString>
#include <QStringList>

#include <map>

using TChipMap = std::map<QString, QString>; // the names are case-sensitive

// The brand under which the IDE and the chips are sold. It defines the name, icon and languages of the IDE,
// and maps each chip of the brand to the original chip.
class TUiProcess {
public:
    QString ID = "Velmor";
    QString Icon = "Velmor.ico";           // a file in the program folder
    QString ChipListName = "Chiplist.ini"; // a file in the program folder
    QString ApTitle = "Zentra_IDE";
    QString CopyRight;
    QStringList SeriesNames; // the chip series of the brand, in alphabetical order
    bool IsOwnBrand = true;  // false: another company sells the chips under its own brand
    bool SupportEnglish = true, SupportZhTw = true, SupportZhCn = true;
    bool SupportCProject = true;
    TChipMap SeriesMap; // maps each series of the brand to the original series
    TChipMap ChipMap;   // maps each chip of the brand to the original chip

    TUiProcess();

    // These functions return false if the file is missing or damaged. A damaged file also causes a message.
    bool LoadUi(const QString &path); // also installs the chip list of the brand
    bool LoadChipMap(const QString &path);
    // Returns the path of the list of chips for which projects can be created, or "" if there is no list.
    static QString ChipListPath();

    QString GetMappedChip(const QString &chip) const;     // returns the original chip, or "" if there is none
    QString EffectiveChipName(const QString &chip) const; // returns the original chip, or the chip itself
};
