#pragma once

#include <QString>

#include <cstdint>
#include <functional>
#include <optional>

// The board reaches half of a banked chip's F-plane at a time. A register of the R-plane selects which half.
class TRamBank {
public:
    // Writes a byte into the R-plane and gives what stands there then.
    using TWrite = std::function<uint8_t(int address, uint8_t value)>;
    TRamBank(const QString &mappedChip, std::optional<int> selectRegister, TWrite write);

    void Select(int plane);                  // 0 to 3: F-plane 1 to 4
    void ClearCache() { m_Current.reset(); } // after a run, which may have selected another one

private:
    bool m_IsBanked, m_IsVolatile; // volatile: each access needs its selection
    std::optional<int> m_Register, m_Current;
    TWrite m_Write;
};
