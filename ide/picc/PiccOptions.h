#pragma once

#include "ide/build/BuildInputTracker.h"

class TChipProperty;
class TProjectManager;
class TUiProcess;

// What one run of the outside C compiler and of the converter behind it work on.
struct TPiccFiles {
    explicit TPiccFiles(const TProjectManager &project);
    QString Product(const char *extension) const { return Stem + extension; }

    QStringList Sources, Headers, Libraries; // full paths
    QString Stem;                            // the compiler names its products after its first input
};

// To the compiler each word is an argument. Tells which of the project's texts would be more than it should;
// "" when none.
QString PiccError(const TProjectManager &project, const TPiccFiles &files);
// The lines of the compiler's command file.
QStringList PiccCommand(const TProjectManager &project, const TPiccFiles &files);
// Folders with a blank are no option for the compiler.
QStringList PiccIncludeFolders(const TProjectManager &project, QStringList &refused);
// The lines of the converter's command file; the tables for the debugger get these names.
QStringList SymbridgeCommand(const TPiccFiles &files, const QString &variables, const QString &correlation);

// What the compiler has to say: of its error file, the lines that tell the user something.
QStringList PiccMessages(const QString &path);

// Of a build with whatever compiler the project has.
TBuildInputs InputsOf(const TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui);
