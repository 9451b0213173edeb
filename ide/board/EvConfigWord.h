#pragma once

class QString;
class TChipProperty;
class TProjectManager;

// Returns the configuration word for an emulation chip whose bits are arranged differently from those of the
// real chip. The file "EVCfg_<mappedChip>.xml" defines which bits come from which option of the project. If
// there is no usable file, shows a message and returns -1.
int GetEVConfigValue(const TProjectManager &project, const TChipProperty &chip, const QString &mappedChip);

// Returns the configuration word that the board needs to run the project's program. chipId is the number of
// the board's emulation chip.
int EvConfigWord(const TProjectManager &project, const TChipProperty &chip, const QString &mappedChip,
                 int chipId);
