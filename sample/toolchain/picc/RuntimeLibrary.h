#pragma once

#include "sample/toolchain/picc/Image.h"

namespace fenncc {

// Adds a module for each assembler file of the folder: what compiled programs call, and the names of
// registers that they use. False when there is none.
bool ReadRuntimeLibrary(const std::string &folder, std::deque<TModule> &modules);

} // namespace fenncc
