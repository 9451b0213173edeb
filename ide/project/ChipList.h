#pragma once

#include "ide/chip/UiProcess.h"

#include <vector>

struct _ChipList {
    QString Name, Description, Remark;
};

// The catalogue of the chips for which projects can be made: "chiplist.ini" in the program folder, which is
// an XML file.
class TChipList {
public:
    std::vector<_ChipList> m_ChipList; // in the file's order

    static QString FilePath(); // "" when there is no such file

    // Reads the list anew and shows its remarks. False, with messages, when the file is damaged or empty;
    // what was read before the damage is kept.
    bool LoadChipListFile();

    // Both read the file when they need it, and find nothing when it is missing.
    bool IsChipInList(const QString &chip);
    QString FindChipNameInText(const QString &text); // the longest listed name in it

    // The sorted names of a category, such as "Corvo Series", that hold the text; letter case does not
    // matter.
    QStringList Search(const QString &category, const QString &text, const TUiProcess &ui) const;

    QStringList DescriptionOf(const QString &chip) const; // line by line: the emulation board comes first

    bool Read(const QString &path); // false, without a message, when the file is damaged or empty
};
