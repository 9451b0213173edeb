#include "sample/toolchain/c/Compiler.h"

int main(int count, char **arguments) { return RunTool(count, arguments, Compile); }
