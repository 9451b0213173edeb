#pragma once

#include "ide/chip/UiProcess.h"

#include <vector>

struct _ChipList {
    QString Name, Description, Remark;
};

// The list of chips for which projects can be created. It is stored in "chiplist.ini", an XML file in the
// program folder.
class TChipList {
public:
    std::vector<_ChipList> m_ChipList; // in the order of the file

    // Reads the list again, and shows the remarks on all chips in a message. If the file is damaged or lists
    // no chips, shows an error instead and returns false.
    bool LoadChipListFile();

    bool IsChipInList(const QString &chip); // loads the list first if it is empty
    // Loads the list again. Returns the longest chip name that the text contains, or "" if there is none.
    QString FindChipNameInText(const QString &text);

    // Returns the sorted names of the chips in a category, such as "Corvo Series". Only includes names that
    // contain the text, ignoring case.
    QStringList Search(const QString &category, const QString &text, const TUiProcess &ui) const;

    // Returns the lines of a chip's description. The first line names the emulator board for the chip.
    QStringList DescriptionOf(const QString &chip) const;

    // Adds the chips in a file to the list. Shows no messages. Returns false if the file is damaged or the
    // list is still empty.
    bool Read(const QString &path);
};
