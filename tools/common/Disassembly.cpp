#include "tools/common/Disassembly.h"

#include <algorithm>
#include <optional>

#include "tools/common/Text.h"

namespace {

struct TDecoded {
    std::string text;
    std::optional<std::uint32_t> target;
};

TDecoded Decode(const TCoeEntry &entry, std::uint32_t word, const TListingStyle &style) {
    std::uint32_t operand = ((word & 0x3FFF) - entry.Low()) & 0x3FFF;
    std::uint32_t page = style.pagedWords ? (word >> 14) * entry.PageSize() : 0;
    std::string text = entry.mnemonic;
    if (entry.kind == TCoeKind::None) return {text, {}};

    text.resize(std::max<std::size_t>(text.size(), 8), ' ');
    std::uint32_t whole = operand + page;
    switch (entry.kind) {
    case TCoeKind::Address: {
        bool hasLabel = whole != 0x1FFF && whole != 0x0FFF;
        text += (style.labels && hasLabel ? "_L" : style.prefix) + Format("%X", whole);
        return {text, whole};
    }
    case TCoeKind::One:
    case TCoeKind::OneToo:
        return {text + style.prefix + Format("%x", whole), {}};
    default: {
        std::uint32_t first = (operand & entry.firstMask & 0xFFFF) + page;
        std::uint32_t second =
            operand >> (entry.kind == TCoeKind::TwoSplitAt7 ? 7 : 6) & entry.ShiftedSecondMask();
        return {text + style.prefix + Format("%x", first) + "," + style.prefix + Format("%x", second), {}};
    }
    }
}

} // namespace

bool HasPagedWords(std::string_view chipName) {
    return chipName.starts_with("Brant") || chipName == "Dorsa03";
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
        else if (*decoded.target != 0x1FFF && *decoded.target != 0x0FFF)
            lines[*decoded.target].isTarget = true;
    }
    return lines;
}

std::string ListingLine(std::size_t index, std::uint16_t word, std::string_view text) {
    return Format("%06zX: %04X  ", index, word).append(text) + "\n";
}
