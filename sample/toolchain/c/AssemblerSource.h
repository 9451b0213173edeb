#pragma once

#include "sample/toolchain/c/Generator.h"

namespace fenncc {

// The compiled program as a source for Fennasm, with what the linker needs for the debugger's files.
std::string AssemblerSource(const TProgram &program, const TMachineCode &code,
                            const std::vector<std::string> &files);

} // namespace fenncc
