#pragma once

#include "sample/toolchain/c/Generator.h"

namespace fenncc {

// Returns the compiled program as source text for the assembler. The text also contains the C variables and
// the C source line of each instruction, which the linker writes to files for the debugger. "files" contains
// the paths of the C source file and of the files that it includes.
std::string AssemblerSource(const TProgram &program, const TMachineCode &code,
                            const std::vector<std::string> &files);

} // namespace fenncc
