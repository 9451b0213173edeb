#include "sample/toolchain/Instructions.h"

#include <bit>

#include "tools/common/Disassembly.h"
#include "tools/common/Files.h"
#include "tools/common/Text.h"

bool TInstructions::Load(const std::string &folder, const std::string &chip) {
    const auto table = ReadCoeFile(FindInFolder(folder, chip + ".COE"));
    if (!table) return false;
    m_Table = *table;
    for (const TCoeEntry &entry : m_Table)
        m_ByName.try_emplace(Lowered(entry.mnemonic), &entry);
    m_PagedWords = HasPagedWords(chip);
    return true;
}

const TCoeEntry *TInstructions::Find(std::string_view mnemonic) const {
    const auto found = m_ByName.find(Lowered(mnemonic));
    return found == m_ByName.end() ? nullptr : found->second;
}

std::int64_t TInstructions::Limit(const TCoeEntry &entry) const {
    const std::int64_t size = entry.PageSize();
    return m_PagedWords && size != 0x100 ? 4 * size : size;
}

bool TInstructions::PutOperand(std::uint16_t &word, int operand, std::int64_t value) const {
    if (operand == 0) {
        word = static_cast<std::uint16_t>(value);
        return value >= -0x8000 && value <= 0xFFFF;
    }
    const TCoeEntry *entry = FindInstruction(m_Table, word);
    if (!entry) return false;

    if (operand == 2) {
        word |= static_cast<std::uint16_t>(value << std::popcount(entry->firstMask));
        return value >= 0 && value <= entry->ShiftedSecondMask();
    }
    const std::int64_t size = entry->PageSize();
    const bool isByte = size == 0x100;
    word |= static_cast<std::uint16_t>((value & (size - 1)) | (isByte ? 0 : value / size << 14));
    return value >= (isByte ? -0x80 : 0) && value < Limit(*entry);
}

std::string TInstructions::OutOfReach(std::uint16_t word, std::int64_t address) const {
    const TCoeEntry *entry = FindInstruction(m_Table, word);
    if (!entry || entry->kind != TCoeKind::Address) return {};
    return Format("address 0x%04llX is out of range for %s (maximum 0x%04llX)",
                  static_cast<long long>(address), entry->mnemonic.c_str(),
                  static_cast<long long>(Limit(*entry) - 1));
}
