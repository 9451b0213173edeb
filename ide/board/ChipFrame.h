#pragma once

#include "ide/chip/ChipProperty.h"
#include "probelink/BoardRecords.h"

// What the emulator library is told of the chip when a project is opened.
ChipFrameInfo MakeChipFrame(const TChipProperty &chip, const QString &chipName);
