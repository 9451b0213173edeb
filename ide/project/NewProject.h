#pragma once

#include "ide/project/InterruptTable.h"

// What the user wants of a new project or library.
struct TNewProject {
    QString Chip, Name, Location;
    bool CreateFolder = true; // named after the project, inside the location
    bool IsAssembler = true;  // else C
    bool InsertMainFile = true;
    QString MainFile;
    std::vector<TIRCItem> Interrupts; // the functions to insert

    int Error() const; // the first message that tells what is missing or wrong; txNone
    QString Folder() const;
    QString ProjectFile() const;
};

QString DefaultMainFile(bool isAssembler);
QString CompleteMainFile(const QString &name, bool isAssembler); // with an extension

// While a location is typed, its last character decides whether it may stand.
bool MayEndLocation(const QString &text);

// What a chip can have in its C projects. The second takes the name among the maker's own chips.
bool IsAssemblerOnly(const QString &chip);
bool HasInterruptFunctions(const QString &mappedChip);
