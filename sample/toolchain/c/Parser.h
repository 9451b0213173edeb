#pragma once

#include "sample/toolchain/c/Preprocessor.h"
#include "sample/toolchain/c/Program.h"

// The program that the tokens of a source stand for. It is complete when the messages hold no error.
void Parse(std::vector<TToken> tokens, TMessages &messages, TProgram &program);

// How the assembler knows a C name: it ignores letter case and has names of its own. So "_" stands before
// every name, and behind one with capitals "?" and a hexadecimal number, whose bits tell where they stand.
std::string LabelOf(const std::string &name);
