#include <cstdio>

#include "sample/toolchain/picc/Unit.h"

int main(int count, char **arguments) {
    if (count >= 3)
        return MaintainLibrary(arguments[1], arguments[2], {arguments + 3, arguments + count},
                               fenncc::LibrKind);
    std::puts("Usage: libr r|d|m <library> [<file>.p1...]");
    return 2;
}
