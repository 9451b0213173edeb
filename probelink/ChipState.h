#pragma once

#include "probelink/BoardRecords.h"

// The emulated chip: its layout and its last known state. Both boards use the same object.
struct IceChipState {
    uint32_t Family = 10; // 9: Brant, 10: Corvo, 11: a family that only the older board supports, 12: Holt
    uint16_t DataRamStart = 0x20, DataRamEnd = 0x100; // DataRamEnd is one past the last address
    uint16_t ResetAddress = 0xFFF; // last ROM address, shown as the program counter after a reset
    uint16_t PCMask = 0xFFF;
    char ChipName[16] = "Corvo86";
    ChipFrameInfo Frame;
    IceBoardStatus Status; // state at the last stop

    // The masks and R-plane addresses that are needed to read the state of the CPU. They come from Frame if
    // the IDE has set it, otherwise from the chip's family.
    struct TRegisterLayout {
        uint16_t PCMask, WAddress;
        uint16_t StackAddress, StackSize, StackMask;
        uint8_t StatusMasks[5];
    };
    TRegisterLayout RegisterLayout() const;

    // Converts the board's program counter into the address at which the chip is stopped. The board counts
    // one address ahead, so 5 becomes 4. After a reset, it returns 0, which becomes ResetAddress.
    uint16_t ShownPC(uint16_t next) const;
};

// Splits the STATUS register, whose content is "value", into the fields of status.Status. Each field is
// shifted to bit 0. If its mask is 0, the field becomes 0.
void SetStatusFields(IceBoardStatus &status, uint8_t value, const uint8_t (&masks)[5]);
