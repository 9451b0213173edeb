#pragma once

#include "probelink/Board.h"

// Tests the program memory and the general data memory by writing patterns and reading them back, and then
// restores the old contents. Returns 0 if both are good, -1 if one of them is bad or could not be tested, -2
// if both are. With writeReports, the result for each address is written to "ROMver.dat" and "RAMver.dat" in
// the current folder.
int CheckMemory(TBoard &romBoard, TBoard &ramBoard, const IceChipState &chip, bool writeReports);
