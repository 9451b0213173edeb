#include "tools/common/Checksum.h"

#include <gtest/gtest.h>

#include <vector>

TEST(ComputeImageChecksum, KnownValues) {
    struct {
        std::vector<std::uint16_t> words;
        std::uint16_t mask, sum;
    } cases[] = {
        {{0x1234, 0x5678}, 0xFFFF, 0x1EA7}, {{}, 0xFFFF, 0xFFFF},       {{}, 0x3FFF, 0x3FFF},
        {{0x0000}, 0x3FFF, 0x000D},         {{0xC000}, 0x3FFF, 0x000D}, // the mask applies to the words, too
    };
    for (auto &c : cases)
        EXPECT_EQ(ComputeImageChecksum(c.words, c.mask), c.sum);

    // The checksum of converted HEX files includes all 16 bits of the words, but only has 14 bits itself.
    const std::uint16_t digits[] = {0x3132, 0x3334, 0x3536, 0x3738};
    EXPECT_EQ(ComputeImageChecksum(digits) & 0x3FFF, 0x172D);
}
