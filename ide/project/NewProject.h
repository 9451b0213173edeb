#pragma once

#include "ide/project/InterruptTable.h"

// The user's entries for a new project or library.
struct TNewProject {
    QString Chip, Name, Location;
    bool CreateFolder = true; // creates a folder with the project's name inside Location
    bool IsAssembler = true;  // false: a C project
    bool InsertMainFile = true;
    QString MainFile;
    std::vector<TIRCItem> Interrupts; // the new main file contains functions for these interrupts

    int Error() const; // returns the message for the first missing or invalid entry, or txNone
    QString Folder() const;
    QString ProjectFile() const;
};

QString DefaultMainFile(bool isAssembler);
QString CompleteMainFile(const QString &name, bool isAssembler); // adds the extension if there is none

// Returns false if the last character of the text is not allowed at this position in a folder's path. The
// wizard calls this function after each key press.
bool IsLastCharacterValid(const QString &text);

bool IsAssemblerOnly(const QString &chip); // returns true if the chip does not support C projects
// Returns true if a new C project for the chip can contain interrupt functions. If the chip is sold under
// another brand, pass the original chip: see TUiProcess::EffectiveChipName().
bool HasInterruptFunctions(const QString &mappedChip);
