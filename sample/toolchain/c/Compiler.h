#pragma once

#include "sample/toolchain/ResponseFile.h"

// Compiles the C source file that the options name. Writes messages to the error file ("-e") and, if there
// are no errors, an assembler source file for Fennasm ("-o", or next to the error file). Returns the exit
// code: 0 if there are no errors.
int Compile(const TToolArguments &options);
