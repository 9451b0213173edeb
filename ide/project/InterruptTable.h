#pragma once

#include <QStringList>

#include <vector>

class QDomDocument;

// An interrupt of a chip, and the function that handles it in a new C project.
struct TIRCItem {
    QString Source, Description;
    int Address = 0, Priority = 0;
    QString FunctionName;
    bool Selected = false; // the user wants this function in his new project
    // The routines that the function calls at its start and end. 0: ISR_SaveData() and ISR_RestoreData(),
    // 1: ISR_SaveData_5() and ISR_RestoreData_5().
    int SaveRestore = 0;
};

struct TInterruptTable {
    QString AutoSaveFlag; // the registers that the chip saves automatically, such as "W, STATUS"; "": none
    std::vector<TIRCItem> Items;

    // Replaces the table with the interrupts in a chip description. Returns false if the description contains
    // an invalid number. The table then ends before the interrupt with that number.
    bool Read(const QDomDocument &chip);
};

QString DefaultFunctionName(const TIRCItem &item);

// These functions return lines of C source text for the selected interrupts: the interrupt functions, and the
// prototypes of the routines that they call. The result is empty if no interrupt is selected.
QStringList InterruptFunctions(const std::vector<TIRCItem> &items);
QStringList InterruptPrototypes(const std::vector<TIRCItem> &items);
