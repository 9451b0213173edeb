#pragma once

#include "pixmira/LcdConfig.h"

#include <set>

// The bit of the R-plane that lights the segment of two lines.
struct TLcdAddress {
    int Com, Seg, Address, Bit;
    bool operator==(const TLcdAddress &) const = default;
};

// For one duty option of the chip, whose LCD memory begins at start.
std::vector<TLcdAddress> MapSegments(const ConfigureObject &chip, const TDutyOption &option, int start);

// Which segments the target has lit.
class TLcdMapping {
public:
    // With the chip's memory after a stop. At a duty that the chip's description does not know the lines stay
    // where they were.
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
