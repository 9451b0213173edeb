#pragma once

#include <string>
#include <vector>

namespace fenncc {

// Runs the compiler with these command line arguments. It compiles all source files of a program together. An
// argument "@file" is replaced by the lines of this file. "folder" contains the compiler's folders "include",
// "lib" and "dat". Returns the exit code: 0 if there were no errors.
int RunPicc(const std::vector<std::string> &arguments, const std::string &folder);

} // namespace fenncc
