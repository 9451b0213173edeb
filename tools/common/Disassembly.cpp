#include "tools/common/Disassembly.h"

#include <algorithm>
#include <optional>

#include "tools/common/Text.h"

namespace {

struct TDecoded {
    std::string text;
    std::optional<std::uint32_t> target;
};

// Returns whether the target of a jump or call can be written as a label. The addresses 0x1FFF and 0x0FFF are
// always written as numbers.
bool CanHaveLabel(std::uint32_t address) { return address != 0x1FFF && address != 0x0FFF; }

TDecoded Decode(const TCoeEntry &entry, std::uint32_t word, const TListingStyle &style) {
    const TOperands operands = OperandsOf(entry, word, style.pagedWords);
    std::string text = entry.mnemonic;
    if (operands.first < 0) return {text, {}};

    text.resize(std::max<std::size_t>(text.size(), 8), ' ');
    if (entry.kind == TCoeKind::Address) {
        const std::uint32_t target = operands.first;
        text += (style.labels && CanHaveLabel(target) ? "_L" : style.prefix) + Format("%X", target);
        return {text, target};
    }
    text += style.prefix + Format("%x", operands.first);
    if (operands.second >= 0) text += "," + style.prefix + Format("%x", operands.second);
    return {text, {}};
}

} // namespace

TOperands OperandsOf(const TCoeEntry &entry, std::uint32_t word, bool pagedWords) {
    const std::uint32_t operand = ((word & 0x3FFF) - entry.Low()) & 0x3FFF;
    const std::uint32_t page = pagedWords ? (word >> 14) * entry.PageSize() : 0;
    switch (entry.kind) {
    case TCoeKind::None:
        return {};
    case TCoeKind::Address:
    case TCoeKind::One:
    case TCoeKind::OneToo:
        return {int(operand + page)};
    default: {
        const int secondAt = entry.kind == TCoeKind::TwoSplitAt7 ? 7 : 6;
        return {int((operand & entry.firstMask & 0xFFFF) + page),
                int(operand >> secondAt & entry.ShiftedSecondMask())};
    }
    }
}

bool HasPagedWords(std::string_view chipName) {
    return SameText(chipName.substr(0, 5), "Brant") || SameText(chipName, "Dorsa03");
}

std::vector<TListedWord> Disassemble(const std::vector<std::uint16_t> &words, const TCoeTable &table,
                                     const TListingStyle &style) {
    std::vector<TListedWord> lines(words.size());
    for (std::size_t i = 0; i < words.size(); ++i) {
        const TCoeEntry *entry = FindInstruction(table, words[i]);
        lines[i].known = entry;
        if (!entry) {
            lines[i].text = "dt\t\t" + style.prefix + Format("%x", words[i]);
            continue;
        }
        TDecoded decoded = Decode(*entry, words[i], style);
        lines[i].text = decoded.text;
        if (!decoded.target) continue;
        if (*decoded.target >= words.size())
            lines[i].text = Format("%X", words[i]);
        else if (CanHaveLabel(*decoded.target))
            lines[*decoded.target].isTarget = true;
    }
    return lines;
}

std::string ListingLine(std::size_t index, std::uint16_t word, std::string_view text) {
    return Format("%06zX: %04X  ", index, word).append(text) + "\n";
}
