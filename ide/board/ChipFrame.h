#pragma once

#include "ide/chip/ChipProperty.h"
#include "probelink/BoardRecords.h"

// Returns the register layout of a chip. The emulator library needs it to decode the state of the CPU.
ChipFrameInfo MakeChipFrame(const TChipProperty &chip, const QString &chipName);
