#pragma once

#include "segmira/Segmira.h"

#include <array>

// The content of the chip's LCD memory at the last stop.
using TLcdMemory = std::array<uint8_t, LcdMemorySize>;

// Returns how many bytes of LCD memory the chip uses: one for each SEG line. If it has four COM lines, two
// SEG lines share a byte.
int UsedLcdMemory(const LcdChipInfo &chip);

// Returns false if the segment's bit would be outside of the memory that the chip uses.
bool IsSegmentLit(const LcdChipInfo &chip, const TLcdMemory &memory, int seg, int com);
