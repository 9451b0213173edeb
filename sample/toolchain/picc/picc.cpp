#include <cstdio>
#include <exception>
#include <filesystem>

#include "sample/toolchain/picc/Picc.h"

int main(int count, char **arguments) {
    try {
        const auto program = std::filesystem::read_symlink("/proc/self/exe");
        return fenncc::RunPicc({arguments + 1, arguments + count}, program.parent_path().parent_path());
    } catch (const std::exception &error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
