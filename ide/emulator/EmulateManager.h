#pragma once

#include "ide/emulator/Simulator.h"

// The simulator in the place of the emulator board.
class TEmulateManager : public TTarget {
public:
    explicit TEmulateManager(TDebugHost &host) : m_Simulator(host) {}

    // After every build and when a project is opened. Ends a run that is in progress.
    void UpdateDebugObjects(const TLSTObject &listing, const TSCDObject &correlation);
    void SetChipProperty(const TChipProperty &chip, const QString &mappedChip);

    void Reset() { m_Simulator.Reset(); } // also ends a run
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
