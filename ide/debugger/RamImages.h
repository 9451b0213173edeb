#pragma once

#include <array>
#include <cstdint>

// The target's data memory as of the last stop. It lives as long as the main window, so that whatever shows
// values may keep spans of it.
struct TRamImages {
    std::array<uint8_t, 512> FPlane{}; // all banks one after another
    std::array<uint8_t, 256> RPlane{}, Eeprom{};
};
