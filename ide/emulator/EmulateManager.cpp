#include "ide/emulator/EmulateManager.h"

#include "ide/debugger/DebugHost.h"

void TEmulateManager::UpdateDebugObjects(const TLSTObject &listing, const TSCDObject &correlation) {
    m_Simulator.SetLSTObject(listing);
    m_Simulator.SetSCDObject(correlation);
}

void TEmulateManager::SetChipProperty(const TChipProperty &chip, const QString &mappedName) {
    m_Simulator.SetChipProperty(chip, mappedName);
}

void TEmulateManager::WriteMemory(TMemorySpace space, int address, uint8_t value) {
    m_Simulator.WriteMemory(space, address, value);
}

// The simulator knows by itself where each command ends.
void TEmulateManager::RunToStop(bool) { m_StopReason = m_Simulator.Run(); }

void TEmulateManager::AfterRun() {
    if (m_StopReason == TSimulator::TStopReason::StackError &&
        m_Host.Ask("Stack UnderFlow or OverFlow!! Do you want to reset ICE ?"))
        m_Host.ResetTarget();
}
