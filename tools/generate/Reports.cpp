#include "tools/generate/Reports.h"

#include "tools/common/HexRecord.h"
#include "tools/common/Text.h"

#include <algorithm>

TRomUsage FindRomUsage(std::span<const std::uint16_t> words, int deviceIdLength, int codeWords,
                       std::uint16_t blankWord) {
    TRomUsage usage{{}, Format("ROM Range is 0x0000 ~ 0x%04X\n", std::max(codeWords - 1, 0))};
    const bool showsAll = blankWord == 0 || blankWord == 0xFFFF;
    if (!showsAll && blankWord != 0x3FFF) return usage;

    constexpr std::size_t None = -1;
    std::size_t rangeStart = None;
    auto endRange = [&](int kind, std::size_t last) {
        if (rangeStart != None)
            usage.Report += Format("%d(%04X) USE @ 0x%04zX ~ 0x%04zX\n", kind, blankWord, rangeStart, last);
        rangeStart = None;
    };
    const std::size_t idStart = words.size() - std::min<std::size_t>(words.size(), deviceIdLength);
    for (std::size_t i = 0; i < words.size(); ++i) {
        const bool isCode = !showsAll && i < idStart, isUsed = words[i] != blankWord;
        if (!isCode || isUsed) usage.Listed.push_back(i);
        if (isCode && isUsed && rangeStart == None) rangeStart = i;
        if (!isCode || !isUsed) endRange(1, i - 1);
    }
    endRange(2, words.size() - 1);
    return usage;
}

std::string RomListing(std::span<const std::uint16_t> words, const std::vector<std::size_t> &listed) {
    std::string text;
    text.reserve(listed.size() * 11);
    for (std::size_t i : listed) {
        text += '@';
        AppendHex(text, i, 4);
        text += ' ';
        AppendHex(text, words[i], 4);
        text += '\n';
    }
    return text;
}

std::string HexFile(std::span<const std::uint16_t> words) {
    std::string text;
    text.reserve((words.size() + 1) * 17);
    for (std::size_t i = 0; i < words.size(); ++i) {
        text += HexWordRecord(static_cast<std::uint16_t>(i), words[i]);
        text += "\r\n";
    }
    return text.append(HexEndRecord) + "\r\n";
}
