#include "ide/board/RamBank.h"

#include "ide/chip/ChipFamily.h"

TRamBank::TRamBank(const QString &mappedChip, std::optional<int> selectRegister, TWrite write)
    : m_IsBanked(IsBankedChip(mappedChip)), m_IsVolatile(IsJolo02Line(mappedChip)),
      m_Register(selectRegister), m_Write(std::move(write)) {}

void TRamBank::Select(int plane) {
    if (plane < 0 || plane > 3 || !m_IsBanked || !m_Register) return;
    const int bank = plane / 2;
    if (m_Current == bank && !m_IsVolatile) return;
    if (m_Write(*m_Register, uint8_t(bank)) == bank) m_Current = bank; // otherwise, the next call tries again
}
