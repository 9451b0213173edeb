#include "tools/common/Checksum.h"

std::uint16_t ComputeImageChecksum(std::span<const std::uint16_t> words, std::uint16_t mask) {
    std::uint16_t sum = 0xFFFF;
    for (std::uint16_t word : words) {
        sum ^= word & mask;
        for (int bit = 0; bit < 16; ++bit)
            sum = static_cast<std::uint16_t>(sum & 0x8000 ? sum << 1 ^ 0x8005 : sum << 1);
    }
    return sum & mask;
}
