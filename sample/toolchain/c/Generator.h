#pragma once

#include "sample/toolchain/c/Program.h"

namespace fenncc {

// An instruction, or a label when there is no mnemonic. Those without a source line are the compiler's own.
struct TInstruction {
    std::string label, mnemonic, operands;
    TPosition position;
};

struct TReserved {
    std::string label;
    int bytes;
    int address = 0; // that the program wants
};

// Code that lies apart from the functions.
struct TPlacedCode {
    std::optional<int> address; // that the program wants
    std::vector<TInstruction> instructions = {};
};

struct TMachineCode {
    std::vector<TInstruction> instructions;
    std::vector<std::size_t> parts; // where each function and routine begins in them
    std::vector<TReserved> ram;     // the first clearedBytes of it are 0 when the program begins
    int clearedBytes = 0;
    std::vector<TReserved> placed;    // RAM with an address of its own
    std::vector<TPlacedCode> vectors; // jumps
    std::vector<TPlacedCode> tables;
};

// Uses only instructions that all sample chips have, and the names of Corvosysdef.inc and the runtime
// library.
TMachineCode Generate(const TProgram &program);

} // namespace fenncc
