#pragma once

#include "sample/toolchain/c/Program.h"

namespace fenncc {

// A type in the form that the debugger's tables support. These tables have the following limits:
// - A type can have only one "const". It means that the variable is in the ROM or points to the ROM.
// - In a chain of pointers such as "**", only the first pointer can point to the ROM.
// - An array with "const" is always in the ROM.
// ShownType() replaces pointers that the tables do not support by numbers.
struct TShownType {
    bool isConst = false;
    std::string counts = {}, pointers = {}; // "[2][3]", "**"
    const TType *word = nullptr;            // the type without arrays and pointers

    // Returns the structure whose members the debugger shows below the variable, which may also be a pointer
    // to a structure; null if there is none.
    const TStructure *Structure() const { return pointers.size() <= 1 ? word->structure : nullptr; }
};
TShownType ShownType(const TType &type, bool isInRom = false);
TShownType ShownType(const TVariable &variable); // takes into account whether the variable is in the ROM

// Returns the lines of the debugger's variable table. The linker replaces "<label>" with an address.
std::vector<std::string> VariableTable(const TProgram &program, const std::vector<std::string> &files);

} // namespace fenncc
