#pragma once

#include "ide/chip/ChipProperty.h"
#include "ide/emulator/Core.h"
#include "probelink/Board.h"
#include "tools/common/CoeTable.h"

// The chip in the socket of the software board. The simulator's core executes the program in its ROM.
class TEmulatedChip {
public:
    // Returns false if the program folder contains no files for this chip.
    bool Load(const QString &name);

    void SetProgram(const std::vector<uint8_t> &rom);
    size_t RomSize() const { return size_t(m_Chip.RomSize) * 2; } // in bytes
    int Number() const { return m_Chip.Config->EVBoardID; }

    void Reset();
    void Halt() { m_IsRunning = m_IsFreeRun = false; }
    void SetFreeRun() { m_IsFreeRun = true; }
    void StepNext(); // executes one instruction, or starts the run that SetFreeRun() has requested
    void Run();      // executes the next instructions if the chip is running
    bool IsRunning() const { return m_IsRunning; }
    bool StackOverflow() const { return m_Core.StackOverflow; }
    bool StackUnderflow() const { return m_Core.StackUnderflow; }

    void AddBreakPoint(uint16_t address); // has no effect if all breakpoints of the chip are in use
    void ClearBreakPoints();

    // For tests: behaves as badly as a real board may. The memory of a running chip cannot be accessed,
    // unused levels of the stack contain 1, and the missing bits of the oscillator's trim register are set.
    bool IsRude = false;
    uint16_t Read(TBoardMemory space, int address) const;
    void Write(TBoardMemory space, int address, uint16_t value);
    void GoToWrittenPC() { m_Core.PC = m_WrittenPC; }

    uint16_t ConfigWord = 0;
    uint16_t MeasureOscillator() const;

private:
    void Execute(int count);
    uint16_t Content(TBoardMemory space, int address) const;
    uint16_t ReadRPlane(int address) const;
    size_t FPlaneAddress(int address) const { return address + (m_IsUpperHalf ? 256 : 0); }

    TChipProperty m_Chip;
    TCoeTable m_Instructions;
    bool m_HasPagedWords = false;
    int m_Stack = -1, m_W = -1, m_StackPointer = -1, m_HalfSelect = -1; // addresses in the R-plane; -1: none

    TCore m_Core;
    std::vector<uint8_t> m_Stops = std::vector<uint8_t>(TCore::ProgramSize);
    int m_BreakPoints = 0;
    bool m_IsRunning = false, m_IsFreeRun = false, m_IsUpperHalf = false;
    uint16_t m_WrittenPC = 0;
};
