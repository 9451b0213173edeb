#pragma once

#include <array>
#include <cstdint>

// A copy of the target's data memory, made at the last stop. It exists as long as the main window, so views
// can keep pointers to it.
struct TRamImages {
    std::array<uint8_t, 512> FPlane{}; // all banks, one after another
    std::array<uint8_t, 256> RPlane{}, Eeprom{};
};
