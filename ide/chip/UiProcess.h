#pragma once

#include <QString>
#include <QStringList>

#include <map>

using TChipMap = std::map<QString, QString>; // letter case counts

// Which brand the installation carries, how the IDE presents itself, and how the brand's chips translate
// to the maker's own.
class TUiProcess {
public:
    QString ID = "Velmor";
    QString Icon = "Velmor.ico";           // in the program folder
    QString ChipListName = "Chiplist.ini"; // in the program folder
    QString ApTitle = "Zentra_IDE";
    QString CopyRight;
    QStringList SeriesNames; // the brand's series, sorted, as written
    bool IsOwnBrand = true;
    bool SupportEnglish = true, SupportZhTw = true, SupportZhCn = true;
    bool SupportCProject = true;
    TChipMap SeriesMap; // the brand's series to the maker's
    TChipMap ChipMap;   // the brand's chip to the maker's

    TUiProcess();

    // False when there is no such file, or when it is damaged (a message says so).
    bool LoadUi(const QString &path); // also brings the brand's chip list into place
    bool LoadChipMap(const QString &path);

    QString GetMappedChip(const QString &chip) const;     // "" when the map does not hold it
    QString EffectiveChipName(const QString &chip) const; // the mapped chip, or the chip itself
};
