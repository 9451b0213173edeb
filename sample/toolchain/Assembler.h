#pragma once

#include "sample/toolchain/ResponseFile.h"

// Assembles the source file that the options name. Writes the messages to the error file ("-e"). Next to this
// file, writes the object file (".o") if there are no errors, and the listing (".lst") if the option "-l" is
// set. Returns the exit code: 0 if there are no errors.
int Assemble(const TToolArguments &options);
