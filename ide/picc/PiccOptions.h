#pragma once

#include "ide/build/BuildInputTracker.h"

class TChipProperty;
class TProjectManager;
class TUiProcess;

// The files that the external C compiler and Symbridge read and write. Symbridge converts the compiler's
// debug information for the IDE's debugger.
struct TPiccFiles {
    explicit TPiccFiles(const TProjectManager &project);
    QString Product(const char *extension) const { return Stem + extension; }

    QStringList Sources, Headers, Libraries; // absolute paths
    // Path of the compiler's products without their extension. The compiler names them after its first input.
    QString Stem;
};

// Returns an error message if a path contains a blank or if the optimisation is invalid, because the compiler
// could take a part of such a text for another option; "" if everything is valid.
QString PiccError(const TProjectManager &project, const TPiccFiles &files);
// Returns the lines of the compiler's command file.
QStringList PiccCommand(const TProjectManager &project, const TPiccFiles &files);
// Returns the existing include folders. Folders whose path contains a blank are returned in "refused"
// instead, because the compiler does not support them.
QStringList PiccIncludeFolders(const TProjectManager &project, QStringList &refused);
// Returns the lines of Symbridge's command file. "variables" and "correlation" are the paths of the tables
// that it creates for the debugger: of the variables, and of the addresses of the source lines.
QStringList SymbridgeCommand(const TPiccFiles &files, const QString &variables, const QString &correlation);

// Returns the lines of the compiler's error file that are useful for the user.
QStringList PiccMessages(const QString &path);

// Returns the build inputs of a project, for every kind of compiler.
TBuildInputs InputsOf(const TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui);
