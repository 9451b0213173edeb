#include <cstdio>

#include "sample/toolchain/Librarian.h"

int main(int count, char **arguments) {
    if (count >= 3) return MaintainLibrary(arguments[1], arguments[2], {arguments + 3, arguments + count});
    std::puts("Usage: Fennlib a|d|l <library> [<object>...]");
    return 2;
}
