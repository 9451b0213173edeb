#pragma once

#include "ide/emulator/Simulator.h"

// The simulator in the place of the emulator board.
class TEmulateManager : public TTarget {
public:
    explicit TEmulateManager(TDebugHost &host) : m_Host(host), m_Simulator(host) {}

    // After every build and when a project is opened. Ends a run that is in progress.
    void UpdateDebugObjects(const TLSTObject &listing, const TSCDObject &correlation);
    void SetChipProperty(const TChipProperty &chip, const QString &mappedName);

    void Reset() { m_Simulator.Reset(); } // also ends a run
    void ClearBreakpoints() override { m_Simulator.ClearBreakpoints(); }
    void AddBreakpoint(int address) override { m_Simulator.AddBreakpoint(address); }
    void Halt() override { m_Simulator.RequestStop(); }
    SimRegisterState GetRegisterState() override { return m_Simulator.GetRegisterState(); }
    QByteArray ReadMemory(TMemorySpace space) override { return m_Simulator.ReadMemory(space); }
    void WriteMemory(TMemorySpace space, int address, uint8_t value) override;

protected:
    void RunToStop(bool oneInstruction) override;
    void AfterRun() override;

private:
    TDebugHost &m_Host;
    TSimulator m_Simulator;
    TSimulator::TStopReason m_StopReason = TSimulator::TStopReason::Halted;
};
