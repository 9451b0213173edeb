#pragma once

#include "ide/chip/ChipProperty.h"
#include "ide/emulator/Core.h"
#include "probelink/Board.h"
#include "tools/common/CoeTable.h"

// The chip in the software board's socket: the simulator's core, run by the words of its ROM.
class TEmulatedChip {
public:
    // False when the installation has no such chip.
    bool Load(const QString &name);

    void SetProgram(const std::vector<uint8_t> &rom);
    size_t RomSize() const { return size_t(m_Chip.RomSize) * 2; } // bytes
    int Number() const { return m_Chip.Config->EVBoardID; }

    void Reset();
    void Halt() { m_IsRunning = m_IsFreeRun = false; }
    void SetFreeRun() { m_IsFreeRun = true; }
    void StepNext(); // one instruction, or the start of a free run
    void Run();      // for a short while, when it runs
    bool IsRunning() const { return m_IsRunning; }
    bool StackOverflow() const { return m_Core.StackOverflow; }
    bool StackUnderflow() const { return m_Core.StackUnderflow; }

    void AddBreakPoint(uint16_t address); // as many as the chip has
    void ClearBreakPoints();

    // Helps nobody where nothing was promised: in the memory of a chip that runs, in unused levels of the
    // stack, in bits that a register has not got.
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
    int m_Stack = -1, m_W = -1, m_StackPointer = -1, m_HalfSelect = -1; // in the R-plane, -1 without one

    TCore m_Core;
    std::vector<uint8_t> m_Stops = std::vector<uint8_t>(TCore::ProgramSize);
    int m_BreakPoints = 0;
    bool m_IsRunning = false, m_IsFreeRun = false, m_IsUpperHalf = false;
    uint16_t m_WrittenPC = 0;
};
