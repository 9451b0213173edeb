#pragma once

#include "segmira/Segmira.h"

#include <array>

// A chip's LCD memory as of the last stop.
using TLcdMemory = std::array<uint8_t, LcdMemorySize>;

// As many bytes as the lines of the chip take: with four common lines two segment lines share one.
int UsedLcdMemory(const LcdChipInfo &chip);

// False for lines that the chip does not have.
bool IsSegmentLit(const LcdChipInfo &chip, const TLcdMemory &memory, int seg, int com);
