#include "sample/toolchain/Assembler.h"

int main(int count, char **arguments) { return RunTool(count, arguments, Assemble); }
