// Converts readable instruction lists to the ".COE" table of a chip: MakeTable <table> <list>...
#include <algorithm>
#include <cstdio>
#include <optional>

#include "tools/common/CoeTable.h"
#include "tools/common/Files.h"

namespace {

// Reads a line such as "ADDWF 00 0011 dfff ffff". The digits are the opcode, and each letter stands for the
// bits of one operand. The last letter belongs to the first operand.
std::optional<TCoeEntry> ReadInstruction(std::string_view line) {
    TCoeEntry entry;
    const auto nameEnd = std::min(line.find(' '), line.size());
    entry.mnemonic = line.substr(0, nameEnd);
    std::string pattern(line.substr(nameEnd));
    std::erase(pattern, ' ');
    if (entry.mnemonic.size() > 7 || pattern.size() != 14) return {};

    for (char c : pattern) {
        entry.opcode = entry.opcode << 1 | (c == '1');
        const bool operand = c != '0' && c != '1';
        entry.firstMask = entry.firstMask << 1 | (operand && c == pattern.back());
        entry.secondMask = entry.secondMask << 1 | (operand && c != pattern.back());
    }
    if (entry.secondMask)
        entry.kind = entry.firstMask == 0x7F ? TCoeKind::TwoSplitAt7 : TCoeKind::TwoSplitAt6;
    else if (entry.firstMask)
        entry.kind = pattern.back() == 'a' ? TCoeKind::Address : TCoeKind::One;
    return entry;
}

} // namespace

int main(int count, char **arguments) {
    TCoeTable table;
    for (int i = 2; i < count; ++i) {
        const auto text = ReadWholeFile(arguments[i]);
        if (!text) return std::fprintf(stderr, "cannot read \"%s\"\n", arguments[i]), 1;
        for (std::string_view line : LinesOf(*text)) {
            if (line.empty() || line.front() == ';') continue;
            const auto entry = ReadInstruction(line);
            if (!entry)
                return std::fprintf(stderr, "%s: invalid instruction \"%s\"\n", arguments[i],
                                    std::string(line).c_str()),
                       1;
            table.push_back(*entry);
        }
    }
    if (table.empty() || !WriteWholeFile(arguments[1], WriteCoeTable(table)))
        return std::fputs("cannot create the instruction table\n", stderr), 1;
}
