#pragma once

#include "sample/toolchain/ResponseFile.h"

// Compiles the C source that the options name: writes the error file ("-e") and, when the source is free of
// errors, assembler for Fennasm ("-o", or beside the error file). 0 when it is.
int Compile(const TToolArguments &options);
