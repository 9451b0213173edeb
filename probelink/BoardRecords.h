#pragma once

#include <cstdint>

// These structures are passed between the emulator library and its callers as plain bytes, so their layout
// must not change.

// The state of the CPU when it last stopped.
struct IceBoardStatus {
    struct TField {
        uint16_t Value = 0, Unused = 0;
    };
    uint16_t ChipCode = 0;
    uint16_t W = 0, Unused = 0;
    uint16_t PC = 0;
    TField Status[5]; // fields of the STATUS register, shifted to bit 0: page, bank, Z, DC, C
    uint16_t Stack[16] = {}, PrevStack[16] = {};
    TField StackOverFlow, StackUnderFlow; // 1 if the error has occurred, otherwise 0
};
static_assert(sizeof(IceBoardStatus) == 100);

// The register layout of a chip. The library needs it to decode the state of the CPU.
struct ChipFrameInfo {
    char ChipName[16] = {};
    uint32_t ICType = 0; // 0: the layout is unknown, so the library uses the defaults of the chip's family
    uint16_t PCMask = 0, ResetAddress = 0;
    uint16_t DeviceIDLength = 0;
    uint16_t FPlaneSize = 0, FPlaneStart = 0, RPlaneStart = 0;
    uint16_t StackAddress = 0, StackSize = 0, WAddress = 0; // addresses in the R-plane
    uint8_t PageMask = 0, BankMask = 0, ZFlagMask = 0, DCFlagMask = 0, CFlagMask = 0; // bits of STATUS
    uint8_t BreakPointSpace = 0;
};
static_assert(sizeof(ChipFrameInfo) == 44);
