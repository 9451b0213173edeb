#pragma once

#include "sample/toolchain/ResponseFile.h"

// Gives the parts of all objects their places, fills in the addresses and writes the code file ("-o"), the
// listings and the debugger's files. 0 when the program is complete.
int Link(const TToolArguments &options);
