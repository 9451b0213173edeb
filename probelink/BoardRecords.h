#pragma once

#include <cstdint>

// The records that the emulator library and its callers exchange as plain bytes.

// What the CPU held at its last stop.
struct IceBoardStatus {
    struct TField {
        uint16_t Value = 0, Unused = 0;
    };
    uint16_t ChipCode = 0;
    uint16_t W = 0, Unused = 0;
    uint16_t PC = 0;
    TField Status[5]; // of the STATUS register, shifted down to bit 0; 2 to 4 are Z, DC and C
    uint16_t Stack[16] = {}, PrevStack[16] = {};
    TField StackOverFlow, StackUnderFlow; // 1 or 0
};
static_assert(sizeof(IceBoardStatus) == 100);

// Where a chip keeps its registers; the library decodes the CPU's state by it.
struct ChipFrameInfo {
    char ChipName[16] = {};
    uint32_t ICType = 0; // 0: the library's own rules hold
    uint16_t PCMask = 0, ResetAddress = 0;
    uint16_t DeviceIDLength = 0;
    uint16_t FPlaneSize = 0, FPlaneStart = 0, RPlaneStart = 0;
    uint16_t StackAddress = 0, StackSize = 0, WAddress = 0;                           // in the R-plane
    uint8_t PageMask = 0, BankMask = 0, ZFlagMask = 0, DCFlagMask = 0, CFlagMask = 0; // in STATUS
    uint8_t BreakPointSpace = 0;
};
static_assert(sizeof(ChipFrameInfo) == 44);
