#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "tools/common/CoeTable.h"

// Returns whether the chip has paged words: bits 15 and 14 of a program word are the page of its first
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
    std::string prefix = "$"; // of hexadecimal numbers: "$" or "0x"
};

struct TListedWord {
    // The instruction in assembler, such as "CALL    $2". If the word is not an instruction, "dt" and the
    // value of the word. If the word is a jump to an address outside the program, only the value of the word.
    std::string text;
    bool known = false;    // whether the word is an instruction
    bool isTarget = false; // whether an instruction jumps to this word or calls it
};

// Returns one line for each program word. The first word has the address 0.
std::vector<TListedWord> Disassemble(const std::vector<std::uint16_t> &words, const TCoeTable &table,
                                     const TListingStyle &style);

// The debugger reads listings with the extension ".dlst". They consist of this line and a ListingLine() for
// each program word.
inline constexpr std::string_view ListingHead = "--------------- ROM Code ---------------\n";
// Returns a line such as "00001A: 1002  CALL    $2".
std::string ListingLine(std::size_t index, std::uint16_t word, std::string_view text);
