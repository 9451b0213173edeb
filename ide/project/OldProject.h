#pragma once

#include <QString>

class TChipList;
class TUiProcess;

// Returns true if the file is a project of the older emulator "Lumra". These project files are plain text.
bool IsOldFormatProjectFile(const QString &path);

enum class TConversion { Done, Unsupported, NotWritten };

// Replaces the old project file with a file in the current format, and saves the old content next to it as
// "<name>_lumra.prj", or as "<name>_lumra2.prj" and so on if there is such a file already. If the conversion
// fails, the project file is not changed.
TConversion ConvertOldProject(const QString &path, const TUiProcess &ui, TChipList &chips);
