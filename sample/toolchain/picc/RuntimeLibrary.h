#pragma once

#include "sample/toolchain/picc/Image.h"

namespace fenncc {

// Reads the assembler files of the runtime library, which contain the routines that compiled programs call
// and the names of the registers that they use. Adds a module for each file. Returns false if the folder has
// no files, or one cannot be read.
bool ReadRuntimeLibrary(const std::string &folder, std::deque<TModule> &modules);

} // namespace fenncc
