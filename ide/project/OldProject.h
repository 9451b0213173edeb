#pragma once

#include <QString>

class TChipList;
class TUiProcess;

// Projects of the older emulator were plain texts.
bool IsOldFormatProjectFile(const QString &path);

enum class TConversion { Done, Unsupported, NotWritten };

// Puts a project of today in the file's place and keeps the old text beside it, as "<name>_lumra.prj". What
// it does not finish leaves the file as it was.
TConversion ConvertOldProject(const QString &path, const TUiProcess &ui, TChipList &chips);
