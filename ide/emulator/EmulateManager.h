#pragma once

#include "ide/emulator/Simulator.h"

// The simulator as a debug target, which the debugger uses in the same way as the emulator board.
//
// The simulator consists of three classes, because TCore and TSimulator are also used on their own:
//
// TCore is the chip, which executes instructions. The software board, a separate program, uses it as well.
//
// TSimulator runs the program of the last build on a TCore until it reaches a stop. The debugger has a second
// TSimulator as its look-ahead, even if the program runs on the emulator board.
//
// TEmulateManager gives a TSimulator the interface of a TTarget.
class TEmulateManager : public TTarget {
public:
    explicit TEmulateManager(TDebugHost &host) : m_Simulator(host) {}

    // To load a program, call UpdateDebugObjects() and SetChipProperty(), in any order. Each of these
    // functions ends a run that is in progress.
    void UpdateDebugObjects(const TLSTObject &listing, const TSCDObject &correlation);
    void SetChipProperty(const TChipProperty &chip, const QString &mappedChip);

    void Reset() { m_Simulator.Reset(); } // also ends a run that is in progress
    void Halt() override { m_Simulator.RequestStop(); }
    SimRegisterState GetRegisterState() override { return m_Simulator.GetRegisterState(); }
    QByteArray ReadMemory(TMemorySpace space) override { return m_Simulator.ReadMemory(space); }
    void WriteMemory(TMemorySpace space, int address, uint8_t value) override;

protected:
    void RunToStop(const std::vector<uint32_t> &stops, std::optional<int> returnCount) override {
        m_Simulator.Run(stops, returnCount);
    }
    void RunInstruction() override { m_Simulator.Step(); }

private:
    TSimulator m_Simulator;
};
