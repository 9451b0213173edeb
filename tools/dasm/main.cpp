#include "tools/common/Paths.h"
#include "tools/common/Text.h"
#include "tools/dasm/Disassembler.h"

#include <iostream>

int main(int count, char *arguments[]) {
    std::cout << Format("\n\nHoltXX/CorvoXX DisAssembler V%d.%d%d, 2010/10~2014/4\n\n", 1, 4, 1);
    if (count < 2) {
        std::cout << Format("\nSyntax: %s xxx.OBJ(or .HEX) -H headlength -O xxx.asm \n", arguments[0]);
        return -1;
    }
    const TDasmOptions options = ReadOptions(std::vector<std::string>(arguments + 1, arguments + count));
    return DisassembleFile(options, FolderOf(arguments[0]), std::cout);
}
