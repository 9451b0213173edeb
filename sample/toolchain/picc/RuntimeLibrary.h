#pragma once

#include "sample/toolchain/picc/Image.h"

namespace fenncc {

// Reads the assembler files of the runtime library, which contain the routines that compiled programs call
// and the names of the registers that these programs use. Adds a module for each file. Returns false if the
// folder contains no files, or if one of them cannot be read.
bool ReadRuntimeLibrary(const std::string &folder, std::deque<TModule> &modules);

} // namespace fenncc
