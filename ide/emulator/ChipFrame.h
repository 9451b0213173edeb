#pragma once

#include "ide/chip/ChipProperty.h"
#include "probelink/BoardRecords.h"

#include <optional>

// The R-plane address of one of the emulator's special registers: "Stack", "W", "EV_ADR8" (selects the data
// memory's bank), "SPout" (the stack pointer). Nothing when the chip has none of that name.
std::optional<int> IceRegister(const TConfigObject &config, const QString &name);

// What the emulator library is told of the chip when a project is opened.
ChipFrameInfo MakeChipFrame(const TChipProperty &chip, const QString &chipName);
