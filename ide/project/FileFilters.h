#pragma once

#include <QString>

// Returns the file types that a dialog offers when the user adds files to a project, in the form that Qt's
// file dialogs expect. "group" is the title of the selected group in the project tree. If it is "", the
// result contains all file types that are usual in an assembler project or in a C project.
QString FiltersOfGroup(const QString &group, bool isAssembler);
