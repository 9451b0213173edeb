#include "probelink/ChipState.h"

#include <algorithm>
#include <bit>
#include <iterator>

// Returns a mask with all bits that occur in addresses up to "mask", for example 0x0FFF for 0x0BFF. This is
// necessary because the IDE passes the last ROM address as the mask, which has gaps if the ROM size is not a
// power of two.
static uint16_t Widened(uint16_t mask) { return uint16_t(std::bit_ceil(mask + 1u) - 1); }

IceChipState::TRegisterLayout IceChipState::RegisterLayout() const {
    if (Frame.ICType) {
        const uint16_t mask = Widened(Frame.PCMask);
        const uint16_t levels = std::min<uint16_t>(Frame.StackSize, std::size(Status.Stack));
        return {mask,
                Frame.WAddress,
                Frame.StackAddress,
                levels,
                mask,
                {Frame.PageMask, Frame.BankMask, Frame.ZFlagMask, Frame.DCFlagMask, Frame.CFlagMask}};
    }
    constexpr uint16_t w = 0x36, stack = 0x38, levels = 6;
    switch (Family) {
    case 12:
        return {0x3FFF, w, stack, levels, PCMask, {0x40, 0x10, 4, 2, 1}};
    case 11:
        return {0x0FFF, w, stack, levels, 0x1FFF, {0x40, 0x30, 4, 2, 1}};
    default:
        return {0x1FFF, w, stack, levels, PCMask, {0x40, 0x30, 4, 2, 1}};
    }
}

uint16_t IceChipState::ShownPC(uint16_t next) const {
    next &= RegisterLayout().PCMask;
    return next ? next - 1 : ResetAddress;
}

void SetStatusFields(IceBoardStatus &status, uint8_t value, const uint8_t (&masks)[5]) {
    for (size_t i = 0; i < std::size(masks); ++i)
        status.Status[i].Value = masks[i] ? (value & masks[i]) >> std::countr_zero(masks[i]) : 0;
}
