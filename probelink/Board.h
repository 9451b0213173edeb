#pragma once

#include "probelink/ChipState.h"

#include <cstddef>

// The memories of the emulated chip. On the USB board, the LCD RAM is part of the R-plane.
enum class TBoardMemory { FPlane = 1, RPlane = 2, Eeprom = 3, Lcd };

// The interface of both emulator boards. Unless a comment says otherwise, the functions return true if every
// transfer succeeded. If a value could not be read, the caller's variable keeps its old value.
class TBoard {
public:
    explicit TBoard(IceChipState &chip) : m_Chip(chip) {}
    virtual ~TBoard() = default;

    virtual int Reset() = 0; // returns the same values as FalxDLLBoardReset()
    virtual bool ReadStatus() = 0;
    virtual bool ReadStackFlags(bool keepLatched) = 0;

    virtual bool Halt() = 0;
    virtual bool SetFreeRun() = 0;
    virtual bool StepNext() = 0;
    virtual bool IsStopped() = 0; // also true if the board does not answer
    virtual bool SetBreakPoint(uint16_t address) = 0;
    virtual bool ClearBreakPoints() = 0;
    virtual bool GoToPC(uint16_t pc) = 0;

    virtual bool WriteRom(const uint8_t *image, size_t size) = 0;
    virtual bool ReadRom(uint8_t *image, size_t size) = 0;
    virtual bool ReadBytes(TBoardMemory space, int start, int count, uint8_t *bytes) = 0;
    virtual bool WriteBytes(TBoardMemory space, int start, int count, const uint8_t *bytes) = 0;

    virtual bool ReadConfig(uint16_t &config) = 0;
    virtual bool WriteConfig(uint16_t config) = 0;

protected:
    IceChipState &m_Chip;
};
