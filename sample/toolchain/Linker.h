#pragma once

#include "sample/toolchain/ResponseFile.h"

// Links the object files that the options name: assigns addresses to their segments, puts these addresses
// into the code, and writes the code file ("-o"), the listings and the debugger's files. Returns the exit
// code: 0 if there are no errors.
int Link(const TToolArguments &options);
