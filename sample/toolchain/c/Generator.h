#pragma once

#include "sample/toolchain/c/Program.h"

namespace fenncc {

// An instruction, or a label if the mnemonic is empty. "position" is the source line, if there is one.
struct TInstruction {
    std::string label, mnemonic, operands;
    TPosition position;
};

// The RAM that is reserved for a variable.
struct TReserved {
    std::string label;
    int bytes;
    int address = 0; // fixed address, only used in TMachineCode::placed
};

// Code outside of functions: the jumps at fixed addresses, and the constants.
struct TPlacedCode {
    std::optional<int> address; // fixed address; if empty, the linker chooses it
    std::vector<TInstruction> instructions = {};
};

struct TMachineCode {
    std::vector<TInstruction> instructions;
    std::vector<std::size_t> parts; // index of the first instruction of each function or routine
    std::vector<TReserved> ram;     // variables; the start routine clears the first clearedBytes bytes
    int clearedBytes = 0;
    std::vector<TReserved> placed;    // variables with fixed addresses
    std::vector<TPlacedCode> vectors; // the jumps at address 0 and at the interrupt addresses
    std::vector<TPlacedCode> tables;  // constants
};

// Generates the machine code of a program. The code uses only instructions that all sample chips have,
// register names from "Corvosysdef.inc" or "Brantsysdef.inc", and routines of the runtime library.
TMachineCode Generate(const TProgram &program);

} // namespace fenncc
