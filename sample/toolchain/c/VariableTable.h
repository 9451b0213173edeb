#pragma once

#include "sample/toolchain/c/Program.h"

namespace fenncc {

// A type as the debugger's tables can tell it. They have one "const" for where a constant lies and where the
// first of several pointers leads; the others lead into the RAM. Readers take every array with "const" for
// one in the ROM.
struct TShownType {
    bool isConst = false;
    std::string counts = {}, pointers = {}; // "[2][3]", "**"
    const TType *word = nullptr;            // behind them

    // Whose members the debugger shows below a variable, also behind one pointer.
    const TStructure *Structure() const { return pointers.size() <= 1 ? word->structure : nullptr; }
};
TShownType ShownType(const TType &type, bool isInRom = false);
TShownType ShownType(const TVariable &variable); // of a file

// The variables as the debugger's table has them, a line each; "<label>" stands for an address.
std::vector<std::string> VariableTable(const TProgram &program, const std::vector<std::string> &files);

} // namespace fenncc
