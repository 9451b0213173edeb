#pragma once

#include <QString>

#include <cstdint>
#include <functional>
#include <optional>

// On banked chips, the board can only access one half of the F-plane at a time. A register of the R-plane
// selects the half.
class TRamBank {
public:
    // Writes a byte to the R-plane, and returns what it has read back.
    using TWrite = std::function<uint8_t(int address, uint8_t value)>;
    TRamBank(const QString &mappedChip, std::optional<int> selectRegister, TWrite write);

    // Selects the half that contains this plane: 0 for FPlane1, up to 3 for FPlane4.
    void Select(int plane);
    void ClearCache() { m_Current.reset(); } // call this after a run: the program may select the other half

private:
    bool m_IsBanked, m_IsVolatile; // m_IsVolatile: the half has to be selected before each access
    std::optional<int> m_Register, m_Current;
    TWrite m_Write;
};
