#pragma once

#include "probelink/Board.h"

// Tests the program memory and the general data memory by writing patterns and reading them back, and then
// restores the old contents. Returns 0 if both memories are good, -1 if one of them is bad or could not be
// tested, and -2 if this is true of both. If writeReports is true, the result for each address is written to
// "ROMver.dat" and "RAMver.dat" in the current folder.
int CheckMemory(TBoard &romBoard, TBoard &ramBoard, const IceChipState &chip, bool writeReports);
