#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// One instruction in the instruction table of a chip. All program words from Low() to High() are this
// instruction, with different operands.
struct TCoeEntry {
    std::string mnemonic;         // at most 7 characters
    std::uint8_t kind = 0;        // a TCoeKind
    std::uint32_t opcode = 0;     // the program word if all operands are 0
    std::uint32_t firstMask = 0;  // bits of the first operand, which begins at bit 0
    std::uint32_t secondMask = 0; // bits of the second operand, or 0 if there is none

    std::uint32_t Low() const { return opcode & 0x3FFF; }
    std::uint32_t High() const { return (opcode | firstMask | secondMask) & 0x3FFF; }
    // Returns secondMask shifted down to bit 0, or 0 if the instruction does not have two operands.
    std::uint32_t ShiftedSecondMask() const;
    // Returns how many values the first operand can have. In chips with paged words, this is the size of a
    // page (see HasPagedWords).
    std::uint32_t PageSize() const { return firstMask + 1; }

    bool operator==(const TCoeEntry &) const = default;
};

// The kind of operands that an instruction has, as a number in the ".COE" file.
namespace TCoeKind {
enum : std::uint8_t {
    None = 0,
    One = 1,
    Address = 7,      // the target of a jump or call
    TwoSplitAt6 = 9,  // the second operand begins at bit 6; unlisted kinds are treated like this one
    OneToo = 11,      // means the same as One
    TwoSplitAt7 = 55, // the second operand begins at bit 7
};
}

using TCoeTable = std::vector<TCoeEntry>;

// Read the instruction table of a chip from a ".COE" file or from its content. Return nothing if the table is
// missing, empty or incomplete.
std::optional<TCoeTable> ReadCoeTable(std::string_view bytes);
std::optional<TCoeTable> ReadCoeFile(const std::string &path);

// Returns the instruction of a program word, or null if the table does not contain it. If several entries
// match, the first one is returned. Ignores bits 15 and 14 of the word, which do not belong to the opcode.
const TCoeEntry *FindInstruction(const TCoeTable &table, std::uint32_t word);

// Returns the content of a ".COE" file. The first instruction must be NOP, because ReadCoeTable() searches
// for this name to find the beginning of the table.
std::string WriteCoeTable(const TCoeTable &table);
