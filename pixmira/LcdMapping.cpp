#include "pixmira/LcdMapping.h"

#include <algorithm>

namespace {

// The layout of the LCD memory.
enum TLayout {
    Unknown,
    ByteEach,     // one byte for each SEG line, with one bit for each COM line
    HalfByteEach, // one byte for two SEG lines: bits 0 to 3 for the even line, bits 4 to 7 for the odd line
    EvenSegOnly,  // one COM line, and only even SEG lines, each in bit 0 of a byte of its own
    OneBitForAll  // one bit lights all segments
};

TLayout LayoutOf(int addressType, const TDutyOption &option) {
    const int duty = option.Value;
    switch (addressType) {
    case 1:
        return ByteEach;
    case 2:
        if (duty == 0) return EvenSegOnly;
        if (duty == 1 || duty == 2) return HalfByteEach;
        return duty == 3 ? ByteEach : Unknown;
    case 4:
        if (duty == 0 && option.Name.compare("static", Qt::CaseInsensitive) == 0) return OneBitForAll;
        return duty >= 0 && duty <= 5 ? ByteEach : Unknown;
    case 5:
        return duty == 0 || duty == 1 ? HalfByteEach : Unknown;
    }
    return Unknown;
}

TLcdAddress Locate(TLayout layout, int com, int seg, int start) {
    switch (layout) {
    case HalfByteEach:
        return {com, seg, start + seg / 2, com + (seg % 2 ? 4 : 0)};
    case EvenSegOnly:
        return {com, seg, start + seg / 2, 0};
    case OneBitForAll:
        return {com, seg, start, 0};
    default:
        return {com, seg, start + seg, com};
    }
}

} // namespace

std::vector<TLcdAddress> MapSegments(const ConfigureObject &chip, const TDutyOption &option, int start) {
    const TLayout layout = LayoutOf(chip.AddressType, option);
    if (layout == Unknown) return {};
    constexpr int lines = 256; // an upper limit, in case the chip's description contains wrong numbers
    const bool hasFirstLines = chip.AddressType == 4;
    const int firstCom = hasFirstLines ? std::clamp(option.StartCom, 0, lines) : 0;
    const int firstSeg = hasFirstLines ? std::clamp(option.StartSeg, 0, lines) : 0;
    const bool isOneCom = layout == EvenSegOnly || layout == OneBitForAll;
    const int coms = isOneCom ? 1 : std::clamp(option.Com, 0, lines);

    std::vector<TLcdAddress> addresses;
    for (int seg = firstSeg; seg < firstSeg + std::clamp(option.Seg, 0, lines);
         seg += layout == EvenSegOnly ? 2 : 1)
        for (int com = firstCom; com < firstCom + coms; ++com)
            addresses.push_back(Locate(layout, com, seg, start));
    return addresses;
}

void TLcdMapping::Update(const ConfigureObject &chip, int start, const QByteArray &rPlane,
                         const QByteArray &fPlane) {
    if (m_pChip != &chip || m_Start != start) m_LcdAddrList.clear();
    m_pChip = &chip;
    m_Start = start;
    m_IsOn = chip.LcdOn.ValueIn(rPlane, fPlane) != 0;
    const int duty = chip.LcdDuty.ValueIn(rPlane, fPlane);
    const auto option = std::find_if(chip.Options.begin(), chip.Options.end(),
                                     [&](const TDutyOption &o) { return o.Value == duty; });
    if (option != chip.Options.end()) m_LcdAddrList = MapSegments(chip, *option, start);

    m_Lit.clear();
    for (const TLcdAddress &at : m_LcdAddrList)
        if (TMemoryField{.Location = at.Address, .StartBit = at.Bit, .Length = 1}.ValueIn(rPlane, fPlane))
            m_Lit.insert({at.Com, at.Seg});
}
