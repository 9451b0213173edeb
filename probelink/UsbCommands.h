#pragma once

#include "probelink/Board.h"

// The commands of the USB board. The software board uses these definitions, too.

namespace UsbCommand { // values for byte 7 of a HID report
enum : uint8_t {
    ReadStatusByte = 0x14,
    Control = 0x15, // the parameters are a value from UsbControl
    Write = 0x16,
    Read = 0x17,
    OpenRom = 0x19,
    WriteConfigWord = 0x1A,
    ReadConfigWord = 0x1B,
    ReadEvChip = 0x1C,
    ReadTrimResult = 0x1D,
    SetOscillator = 0x1E,
    EndOfConfiguration = 0x1F,
    EndOfRom = 0x20,
    ReadRange = 0x21,
};
}

namespace UsbControl { // the high byte is the first parameter, the low byte the second one
enum : uint16_t { Halt = 4, FreeRun = 6, Step = 8, Reset = 10, GoToPC = 12, ClearBreakPoints = 0x802 };
}

namespace UsbDrive { // values for the first byte of a command to the drive
enum : uint8_t { Inquiry = 0x12, ConfigurationData = 0xD9, RomToBoard = 0xDA, RomFromBoard = 0xDB };
}

namespace UsbStatus {
enum : uint8_t { Powered = 1, Configured = 2, Overflow = 4, Underflow = 8, Running = 16 };
}

struct TSpaceCodes {
    uint8_t Read, Write;
};
constexpr TSpaceCodes CodesOf(TBoardMemory space) {
    switch (space) {
    case TBoardMemory::RPlane:
    case TBoardMemory::Lcd:
        return {28, 24};
    case TBoardMemory::Eeprom:
        return {20, 16};
    default:
        return {29, 25};
    }
}
