#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "tools/common/CoeTable.h"

// Bits 15 and 14 of a word are the page of its operand on these chips; the others leave them out.
bool HasPagedWords(std::string_view chipName);

// The operands of a word that the entry holds, -1 for those that the instruction does not have.
struct TOperands {
    int first = -1, second = -1;
};
TOperands OperandsOf(const TCoeEntry &entry, std::uint32_t word, bool pagedWords);

struct TListingStyle {
    bool pagedWords = false;
    bool labels = false;      // jump targets as "_L1A" instead of numbers
    std::string prefix = "$"; // of hexadecimal numbers; "0x" is the other one in use
};

struct TListedWord {
    std::string text;      // the instruction, or a "dt" data word
    bool known = false;    // the table has an instruction for this word
    bool isTarget = false; // some jump or call leads here
};

// An image's words as instructions, one line a word.
std::vector<TListedWord> Disassemble(const std::vector<std::uint16_t> &words, const TCoeTable &table,
                                     const TListingStyle &style);

// The ".dlst" listing, which the debugger reads: this line, then one line a word.
inline constexpr std::string_view ListingHead = "--------------- ROM Code ---------------\n";
std::string ListingLine(std::size_t index, std::uint16_t word, std::string_view text);
