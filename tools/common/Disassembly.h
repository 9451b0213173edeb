#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "tools/common/CoeTable.h"

// Returns whether the chip has paged words. In a paged word, bits 15 and 14 select the page of the first
// operand, so that the operand can reach more addresses. Other chips do not use these bits for operands.
bool HasPagedWords(std::string_view chipName);

struct TOperands {
    int first = -1, second = -1; // -1: the instruction does not have this operand
};
// Returns the operands of a program word. "entry" must be the instruction of this word (see FindInstruction).
TOperands OperandsOf(const TCoeEntry &entry, std::uint32_t word, bool pagedWords);

struct TListingStyle {
    bool pagedWords = false;  // see HasPagedWords()
    bool labels = false;      // writes jump targets as labels ("_L1A") instead of numbers
    std::string prefix = "$"; // written before hexadecimal numbers: "$" or "0x"
};

struct TListedWord {
    // The instruction in assembler, such as "CALL    $2". For a word that is not an instruction, this text is
    // "dt" and the value of the word. For a jump to an address outside the program, it is only the value of
    // the word.
    std::string text;
    bool known = false;    // whether the word is an instruction
    bool isTarget = false; // whether an instruction jumps to this word or calls it
};

// Returns one line for each program word. The first word has the address 0.
std::vector<TListedWord> Disassemble(const std::vector<std::uint16_t> &words, const TCoeTable &table,
                                     const TListingStyle &style);

// The first line of a ".dlst" listing, which the debugger reads. A ListingLine() for each program
// word follows.
inline constexpr std::string_view ListingHead = "--------------- ROM Code ---------------\n";
// Returns a line such as "00001A: 1002  CALL    $2".
std::string ListingLine(std::size_t index, std::uint16_t word, std::string_view text);
