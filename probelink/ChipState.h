#pragma once

#include "probelink/BoardRecords.h"

// What the library knows of the emulated chip, whichever board is selected.
struct IceChipState {
    uint32_t Family = 10; // 9 Brant, 10 Corvo, 11 one that only the older board knows, 12 Holt
    uint16_t DataRamStart = 0x20, DataRamEnd = 0x100; // the end is one past the last address
    uint16_t ResetAddress = 0xFFF;                    // the last ROM word; a reset program counter shows it
    uint16_t PCMask = 0xFFF;
    char ChipName[16] = "Corvo86";
    ChipFrameInfo Frame;
    IceBoardStatus Status; // of the last stop

    // Where the chip's state is found: by the frame that the IDE gave, else by the family.
    struct TRegisterLayout {
        uint16_t PCMask, WAddress;
        uint16_t StackAddress, StackSize, StackMask;
        uint8_t StatusMasks[5];
    };
    TRegisterLayout RegisterLayout() const;
    uint16_t ShownPC(uint16_t next) const; // the board tells the address after the one where it stands
};

void SetStatusFields(IceBoardStatus &status, uint8_t value, const uint8_t (&masks)[5]);
