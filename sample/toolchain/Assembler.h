#pragma once

#include "sample/toolchain/ResponseFile.h"

// Assembles the source that the options name. Beside the error file ("-e") it writes the object (".o") and,
// with "-l", the listing (".lst"). 0 when the source is free of errors.
int Assemble(const TToolArguments &options);
