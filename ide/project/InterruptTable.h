#pragma once

#include <QStringList>

#include <vector>

class QDomDocument;

// One interrupt of a chip, and the function that a new C project gets for it.
struct TIRCItem {
    QString Source, Description;
    int Address = 0, Priority = 0;
    QString FunctionName;
    bool Selected = false; // the function is wanted
    int SaveRestore = 0; // what it calls first and last: 0 ISR_SaveData, 1 ISR_SaveData_5 and their partners
};

struct TInterruptTable {
    QString AutoSaveFlag; // what the chip saves by itself; "" for nothing
    std::vector<TIRCItem> Items;

    // Replaces the table by that of a chip description. False when a number in it is damaged; what stood
    // before the damage is there.
    bool Read(const QDomDocument &chip);
};

QString DefaultFunctionName(const TIRCItem &item);

// Lines of C for the selected items: the functions, and the prototypes of what they call. Empty when none is
// selected.
QStringList InterruptFunctions(const std::vector<TIRCItem> &items);
QStringList InterruptPrototypes(const std::vector<TIRCItem> &items);
