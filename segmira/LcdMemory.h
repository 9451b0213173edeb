#pragma once

#include "segmira/Segmira.h"

#include <array>

// The content of the chip's LCD memory at the last stop.
using TLcdMemory = std::array<uint8_t, LcdMemorySize>;

// Returns how many bytes of LCD memory the chip uses: one for each SEG line. If the chip has four COM lines,
// two SEG lines share a byte.
int UsedLcdMemory(const LcdChipInfo &chip);

// Returns true if the segment's bit is 1, and false if it is 0 or outside of the memory that the chip uses.
bool IsSegmentLit(const LcdChipInfo &chip, const TLcdMemory &memory, int seg, int com);
