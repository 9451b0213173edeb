#include "sample/toolchain/Linker.h"

int main(int count, char **arguments) { return RunTool(count, arguments, Link); }
