#pragma once

#include "probelink/Board.h"

// Writes patterns over ROM and general data memory, compares, and puts back what they held. With reports,
// each compared place stands in "ROMver.dat" and "RAMver.dat" in the current folder. 0, -1 when one of the
// two has errors or could not be tried, -2 for both.
int CheckMemory(TBoard &romBoard, TBoard &ramBoard, const IceChipState &chip, bool writeReports);
