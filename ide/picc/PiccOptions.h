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
    // The path of the compiler's products without their extension. The compiler names them after its first
    // input file.
    QString Stem;
};

// Returns an error message if the path of a source file or library contains a space, or if the optimisation
// setting is malformed, because the compiler could mistake a part of the text for another option. Returns ""
// if there is no error.
QString PiccError(const TProjectManager &project, const TPiccFiles &files);
// Returns the lines of the compiler's command file.
QStringList PiccCommand(const TProjectManager &project, const TPiccFiles &files);
// Returns the include folders that exist. Folders whose path contains a space are returned in "refused"
// instead, because the compiler does not support them.
QStringList PiccIncludeFolders(const TProjectManager &project, QStringList &refused);
// Returns the lines of Symbridge's command file. "variables" and "correlation" are the paths of the two
// tables that Symbridge creates for the debugger. The first table contains the variables, the second one
// contains the addresses of the source lines.
QStringList SymbridgeCommand(const TPiccFiles &files, const QString &variables, const QString &correlation);

// Returns the lines of the compiler's error file that are useful to the user.
QStringList PiccMessages(const QString &path);

// Returns the build inputs of a project, no matter which compiler builds it.
TBuildInputs InputsOf(const TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui);
