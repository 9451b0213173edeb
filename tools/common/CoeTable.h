#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// One instruction of a chip's table. Its words run from Low() to High(); the operands fill the bits between.
struct TCoeEntry {
    std::string mnemonic;         // at most 7 characters
    std::uint8_t kind = 0;        // see TCoeKind; unknown codes are kept as read
    std::uint32_t opcode = 0;     // with all operand bits 0
    std::uint32_t firstMask = 0;  // bits of the first operand, from bit 0 on
    std::uint32_t secondMask = 0; // bits of the second operand in place; 0 when there is none

    std::uint32_t Low() const { return opcode & 0x3FFF; }
    std::uint32_t High() const { return (opcode | firstMask | secondMask) & 0x3FFF; }
    // The second operand's mask moved down to bit 0; 0 unless both operands are there.
    std::uint32_t ShiftedSecondMask() const;
    std::uint32_t PageSize() const { return firstMask + 1; }

    bool operator==(const TCoeEntry &) const = default;
};

namespace TCoeKind {
enum : std::uint8_t {
    None = 0,
    One = 1,
    Address = 7,
    TwoSplitAt6 = 9, // stands for every code that is not listed here
    OneToo = 11,
    TwoSplitAt7 = 55,
};
}

using TCoeTable = std::vector<TCoeEntry>;

// A chip's instruction table as it lies in its ".COE" file. Nothing when the bytes hold no complete table.
std::optional<TCoeTable> ReadCoeTable(std::string_view bytes);
std::optional<TCoeTable> ReadCoeFile(const std::string &path);

// The first entry in table order that holds the low 14 bits of the word; null when none does.
const TCoeEntry *FindInstruction(const TCoeTable &table, std::uint32_t word);

// The bytes of a ".COE" file. The first instruction must be NOP, because readers look for it.
std::string WriteCoeTable(const TCoeTable &table);
