#pragma once

#include <string>
#include <vector>

namespace fenncc {

// Compiles all sources of a program in one run, as the arguments say; "@file" stands for the lines of a
// command file. The folder holds the compiler's "include", "lib" and "dat". 0 when everything was written.
int RunPicc(const std::vector<std::string> &arguments, const std::string &folder);

} // namespace fenncc
