#pragma once

#include "pixmira/LcdConfig.h"

#include <set>

// A segment, identified by its COM line and SEG line, and the bit in the R-plane that lights it.
struct TLcdAddress {
    int Com, Seg, Address, Bit;
    bool operator==(const TLcdAddress &) const = default;
};

// Returns all segments that the chip drives with this duty option, or an empty list if the memory layout is
// unknown. "start" is the R-plane address of the LCD memory.
std::vector<TLcdAddress> MapSegments(const ConfigureObject &chip, const TDutyOption &option, int start);

// Finds out which segments the debugged program has lit.
class TLcdMapping {
public:
    // Call this after each stop with the content of the chip's memory. If the program has set the duty field
    // to a value that is not in the chip's description, the last valid duty option is used.
    void Update(const ConfigureObject &chip, int start, const QByteArray &rPlane, const QByteArray &fPlane);

    bool IsLcdOn() const { return m_IsOn; }
    bool IsLit(int com, int seg) const { return m_IsOn && m_Lit.contains({com, seg}); }

private:
    const ConfigureObject *m_pChip = nullptr;
    int m_Start = 0;
    bool m_IsOn = false;
    std::vector<TLcdAddress> m_LcdAddrList;
    std::set<std::pair<int, int>> m_Lit;
};
