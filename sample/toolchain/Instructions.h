#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "tools/common/CoeTable.h"

// A chip's instruction table, with which the assembler and the linker write code words.
class TInstructions {
public:
    TInstructions() = default;
    TInstructions(const TInstructions &) = delete;

    // Reads "<chip>.COE" from the folder. Returns false if it is missing or damaged.
    bool Load(const std::string &folder, const std::string &chip);

    const TCoeTable &Table() const { return m_Table; }
    bool PagedWords() const { return m_PagedWords; }
    const TCoeEntry *Find(std::string_view mnemonic) const; // ignores letter case; null if unknown

    // Writes the value of an operand into the code word of an instruction. "operand" is 1 or 2, or 0 if the
    // value replaces the whole word, as for data. Returns false if the value does not fit.
    bool PutOperand(std::uint16_t &word, int operand, std::int64_t value) const;

    // Returns the error message for a jump to an address that it cannot reach, or "" if the word is
    // not a jump.
    std::string OutOfReach(std::uint16_t word, std::int64_t address) const;

private:
    std::int64_t Limit(const TCoeEntry &entry) const; // the first operand must be less than this

    TCoeTable m_Table;
    std::map<std::string, const TCoeEntry *> m_ByName; // in lower case
    bool m_PagedWords = false;
};
