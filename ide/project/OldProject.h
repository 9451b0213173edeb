#pragma once

#include <QString>

class TChipList;
class TUiProcess;

// Returns true for a project of the older emulator "Lumra". Its project files are plain text.
bool IsOldFormatProjectFile(const QString &path);

enum class TConversion { Done, Unsupported, NotWritten };

// Replaces the old project file with one in the current format, and keeps the old content next to it in
// "<name>_lumra.prj". If the conversion fails, the project file is not changed.
TConversion ConvertOldProject(const QString &path, const TUiProcess &ui, TChipList &chips);
