#pragma once

#include <memory>

class QString;
class TChipProperty;
class TProjectManager;

// Creates the project of a small program that keeps the oscillator running during its calibration, and writes
// its source file into the folder. Returns null if the file cannot be written.
std::unique_ptr<TProjectManager> MakeTrimProgram(const QString &folder, const TProjectManager &project,
                                                 const TChipProperty &chip, const QString &mappedChip);

// Returns the configuration word that the board needs to run the trim program.
int TrimProgramConfig(const QString &mappedChip);
