#include "sample/toolchain/c/VariableTable.h"

std::vector<std::string> VariableTable(const TProgram &program, const std::vector<std::string> &files) {
    (void)program;
    (void)files;
    return {};
}
