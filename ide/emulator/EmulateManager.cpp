#include "ide/emulator/EmulateManager.h"

void TEmulateManager::UpdateDebugObjects(const TLSTObject &listing, const TSCDObject &correlation) {
    m_Simulator.SetLSTObject(listing);
    m_Simulator.SetSCDObject(correlation);
}

void TEmulateManager::SetChipProperty(const TChipProperty &chip, const QString &mappedChip) {
    m_Simulator.SetChipProperty(chip, mappedChip);
}

void TEmulateManager::WriteMemory(TMemorySpace space, int address, uint8_t value) {
    m_Simulator.WriteMemory(space, address, value);
}
