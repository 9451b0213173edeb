#include "segmira/LcdMemory.h"

#include <algorithm>

int UsedLcdMemory(const LcdChipInfo &chip) {
    return std::clamp(chip.ComCount == 4 ? (chip.SegCount + 1) / 2 : chip.SegCount, 0, LcdMemorySize);
}

bool IsSegmentLit(const LcdChipInfo &chip, const TLcdMemory &memory, int seg, int com) {
    const int count = chip.ComCount;
    if (count < 1 || count > 8) return false;
    const int index = (count == 4 ? seg / 2 : seg) + com / count;
    if (index >= UsedLcdMemory(chip)) return false;
    const int highHalf = count == 4 && seg % 2 ? 4 : 0;
    return memory[index] >> highHalf >> com % count & 1;
}
