#include "ide/debugger/MemoryAccess.h"

static constexpr int BankSize = 128;

// Returns the plane's first address in its TMemorySpace. The F-plane contains all banks, one after another.
static int FirstAddress(TMemoryPlane plane) { return plane <= TMemoryPlane::F4 ? int(plane) * BankSize : 0; }

static TMemorySpace SpaceOf(TMemoryPlane plane) {
    if (plane == TMemoryPlane::R) return TMemorySpace::RPlane;
    return plane == TMemoryPlane::EEPROM ? TMemorySpace::Eeprom : TMemorySpace::FPlane;
}

void WritePlane(TTarget &target, TMemoryPlane plane, int address, const QByteArray &bytes) {
    for (int i = 0; i < bytes.size(); ++i)
        target.WriteMemory(SpaceOf(plane), FirstAddress(plane) + address + i, uint8_t(bytes[i]));
}

std::span<const uint8_t> PlaneImage(const TRamImages &images, TMemoryPlane plane) {
    switch (SpaceOf(plane)) {
    case TMemorySpace::RPlane:
        return images.RPlane;
    case TMemorySpace::Eeprom:
        return images.Eeprom;
    case TMemorySpace::FPlane:
        break;
    }
    return std::span(images.FPlane).subspan(FirstAddress(plane));
}
