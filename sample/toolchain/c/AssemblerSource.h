#pragma once

#include "sample/toolchain/c/Generator.h"

namespace fenncc {

// Returns the compiled program as a source for Fennasm, with the directives that the linker needs to write
// the debugger's files.
std::string AssemblerSource(const TProgram &program, const TMachineCode &code,
                            const std::vector<std::string> &files);

} // namespace fenncc
