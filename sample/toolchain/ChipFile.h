#pragma once

#include <cstdint>
#include <string>
#include <vector>

// An interrupt can only occur while all bits of "enabling" are set in the interrupt enable register. If
// "others" is not 0, at least one of its bits must be set there, too.
struct TInterrupt {
    int entry = 0;
    int enabling = 0, others = 0;
};

// What the tools need to know about a chip in addition to its instructions, from "<chip>_FalxXX.CFG".
struct TChipFile {
    std::uint32_t romStart = 0, romSize = 0, ramStart = 0, ramSize = 0;
    int stackLevels = 0;    // 0: unknown
    int enableRegister = 0; // address of the interrupt enable register
    std::vector<TInterrupt> interrupts;
};
TChipFile ReadChipFile(const std::string &path); // all 0 if the file cannot be read
