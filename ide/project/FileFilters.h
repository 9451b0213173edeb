#pragma once

#include <QString>

// What the file dialog offers when files are added to a project, by the title of the chosen group of the
// project tree. Without a group: all that an assembler or a C project takes.
QString FiltersOfGroup(const QString &group, bool isAssembler);
