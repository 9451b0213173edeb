#pragma once

#include "sample/toolchain/c/Program.h"

namespace fenncc {

// The variables as the debugger's table has them, a line each; "<label>" stands for an address.
std::vector<std::string> VariableTable(const TProgram &program, const std::vector<std::string> &files);

} // namespace fenncc
