#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "tools/common/CoeTable.h"

// A chip's instructions, with what assembler and linker must know to write their words.
class TInstructions {
public:
    TInstructions() = default;
    TInstructions(const TInstructions &) = delete;

    // False when the folder holds no table of that chip.
    bool Load(const std::string &folder, const std::string &chip);

    const TCoeTable &Table() const { return m_Table; }
    bool PagedWords() const { return m_PagedWords; }
    const TCoeEntry *Find(std::string_view mnemonic) const; // letter case aside

    // Puts an operand (1 or 2; 0 is a whole data word) into the word. False when its value does not fit.
    bool PutOperand(std::uint16_t &word, int operand, std::int64_t value) const;

    // What to say of a jump whose operand does not fit; "" for other words.
    std::string OutOfReach(std::uint16_t word, std::int64_t address) const;

private:
    std::int64_t Limit(const TCoeEntry &entry) const; // the first operand is less

    TCoeTable m_Table;
    std::map<std::string, const TCoeEntry *> m_ByName; // in lower case
    bool m_PagedWords = false;
};
