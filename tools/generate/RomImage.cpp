#include "tools/generate/RomImage.h"

#include "tools/common/Files.h"
#include "tools/generate/ChipGroups.h"

#include <algorithm>
#include <bit>

std::string TRomImage::Bytes() const {
    std::string header = ChipText.substr(0, 16);
    header.resize(16);
    header += BytesOf(std::vector{Config, Checksum});
    header.resize(32);
    return header + BytesOf(Words);
}

std::uint16_t WithCheckBits(std::uint16_t word, std::size_t address, int chipType) {
    if ((chipType != ctDorsa && chipType != ctCorvo) || (chipType == ctCorvo && word == 0xFFFF)) return word;
    const int high = std::popcount(word & 0x3F80u);
    const int low = std::popcount(word & 0x007Fu) + (chipType == ctDorsa ? static_cast<int>(address & 1) : 0);
    return static_cast<std::uint16_t>((word & 0x3FFF) | (high % 2 ? 0 : 0x8000) | (low % 2 ? 0 : 0x4000));
}

void AddCheckBits(std::vector<std::uint16_t> &words, int romSize, int chipType) {
    const auto count = std::min(words.size(), static_cast<std::size_t>(std::max(romSize, 0)));
    for (std::size_t i = 0; i < count; ++i)
        words[i] = WithCheckBits(words[i], i, chipType);
}

TRomImage CopyImageForReuse(TRomImage image, int lastAddress, int deviceIdLength) {
    auto &words = image.Words;
    const bool isWide = deviceIdLength == 16;
    const auto first = static_cast<std::size_t>(lastAddress) + 1;
    auto count = first;
    if (!isWide) count -= std::min<std::size_t>(first, deviceIdLength);
    count = std::min(count, words.size());
    for (std::size_t i = 0; i < count; ++i) {
        if (first + i < words.size()) words[first + i] = words[i];
        words[i] = isWide ? 0xFFFF : 0x3FFF;
    }
    return image;
}

void PatchIrcfWord(TRomImage &image, int romSize, int ircf) {
    if (romSize >= 0 && static_cast<std::size_t>(romSize) < image.Words.size())
        image.Words[static_cast<std::size_t>(romSize)] = ircf >> 8 & 0x1F;
}
