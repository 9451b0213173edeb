#pragma once

class QString;
class TChipProperty;
class TProjectManager;

// The emulation chip has a configuration word of its own. A file says which of its bits come from which
// option of the project. -1 without a usable file; the user was told then.
int GetEVConfigValue(const TProjectManager &project, const TChipProperty &chip, const QString &mappedChip);

// The word that this board gets for the project.
int EvConfigWord(const TProjectManager &project, const TChipProperty &chip, const QString &mappedChip,
                 int chipId);
