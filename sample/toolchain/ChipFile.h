#pragma once

#include <cstdint>
#include <string>
#include <vector>

// An interrupt can come while all enabling bits are set, and one of the others if there are any.
struct TInterrupt {
    int entry = 0;
    int enabling = 0, others = 0;
};

// What the tools must know of a chip beside its instructions: its "_FalxXX.CFG".
struct TChipFile {
    std::uint32_t romStart = 0, romSize = 0, ramStart = 0, ramSize = 0;
    int stackLevels = 0;    // 0 when nobody knows
    int enableRegister = 0; // of the interrupts
    std::vector<TInterrupt> interrupts;
};
TChipFile ReadChipFile(const std::string &path); // empty when it cannot be read
