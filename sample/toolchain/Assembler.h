#pragma once

#include "sample/toolchain/ResponseFile.h"

// Assembles the source file that the options name. Writes its messages to the error file ("-e") and, next to
// it, the object file (".o") if there are no errors, and with "-l" the listing (".lst"). Returns the exit
// code: 0 if there are no errors.
int Assemble(const TToolArguments &options);
