// Enciphers a file for the IDE: Encipher <settings file with the password> <source> <target>
#include "ide/chip/EncipheredXml.h"
#include "platform/Files.h"

#include <cstdio>

int main(int count, char **arguments) {
    if (count != 4) return std::fprintf(stderr, "Usage: Encipher <settings> <source> <target>\n"), 2;
    QByteArray password = ChipFilePassword(arguments[1]);
    auto source = ReadFile(arguments[2]);
    if (password.isEmpty()) return std::fprintf(stderr, "%s: contains no password\n", arguments[1]), 1;
    if (!source) return std::fprintf(stderr, "%s: cannot be read\n", arguments[2]), 1;
    if (!WriteFile(arguments[3], EncipherXml(*source, password)))
        return std::fprintf(stderr, "%s: cannot be written\n", arguments[3]), 1;
    return 0;
}
