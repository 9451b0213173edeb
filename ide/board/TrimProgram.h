#pragma once

#include <memory>

class QString;
class TChipProperty;
class TProjectManager;

// The project of a small program that keeps the oscillator running while it is calibrated. Its source is
// written into the folder; null when that fails.
std::unique_ptr<TProjectManager> MakeTrimProgram(const QString &folder, const TProjectManager &project,
                                                 const TChipProperty &chip, const QString &mappedChip);

// Returns the configuration word with which the program runs on the board.
int TrimProgramConfig(const QString &mappedChip);
