#include "tools/generate/RomImage.h"
#include "tools/generate/Reports.h"

#include <gtest/gtest.h>

#include <numeric>

TEST(CheckBits, MakeTheOnesInBothHalvesOdd) {
    struct {
        int word, address, type, expected;
    } cases[] = {
        {0x0000, 2, 2, 0xC000}, {0x0000, 1, 2, 0xC000}, {0x0000, 1, 1, 0x8000},  {0xFFFF, 0, 2, 0xFFFF},
        {0xFFFF, 0, 1, 0x3FFF}, {0xFFFF, 1, 1, 0x7FFF}, {0x1234, 1, -1, 0x1234},
    };
    for (auto &c : cases)
        EXPECT_EQ(WithCheckBits(c.word, c.address, c.type), c.expected) << std::hex << c.word;
}

TEST(CopyImageForReuse, MovesTheCodeAfterTheFirstProgram) {
    TRomImage image;
    image.Words.resize(0x50);
    std::iota(image.Words.begin(), image.Words.end(), 1);

    auto words = CopyImageForReuse(image, 0x1F + 8, 8).Words;
    ASSERT_EQ(words.size(), 0x50u);
    for (int i = 0; i < 0x20; ++i) {
        EXPECT_EQ(words[i], 0x3FFF);
        EXPECT_EQ(words[0x28 + i], i + 1);
    }
    EXPECT_EQ(words[0x20], 0x21);
    EXPECT_EQ(words[0x48], 0x49);

    words = CopyImageForReuse(image, 0x2F, 16).Words; // the second program would exceed the image
    EXPECT_EQ(words[0x2F], 0xFFFF);
    EXPECT_EQ(words[0x4F], 0x20);
}

TEST(RomUsage, ListsUsedWordsAndTheirRanges) {
    std::vector<std::uint16_t> words(0x20, 0x3FFF);
    std::fill_n(words.begin(), 0x13, 0x0102);
    words[0x1A] = 0x0304; // the last word before the device ID

    auto usage = FindRomUsage(words, 5, 0x1B, 0x3FFF);
    EXPECT_EQ(usage.Report, "ROM Range is 0x0000 ~ 0x001A\n1(3FFF) USE @ 0x0000 ~ 0x0012\n"
                            "1(3FFF) USE @ 0x001A ~ 0x001A\n");
    ASSERT_EQ(usage.Listed.size(), 0x13u + 1 + 5);
    EXPECT_EQ(RomListing(words, {0x12, 0x1F}), "@0012 0102\n@001F 3FFF\n");

    words.resize(0x1B);
    EXPECT_TRUE(FindRomUsage(words, 0, 0x1B, 0x3FFF).Report.ends_with("\n2(3FFF) USE @ 0x001A ~ 0x001A\n"));
    EXPECT_EQ(FindRomUsage(words, 0, 0x1B, 0xFFFF).Listed.size(), 0x1Bu);
    EXPECT_EQ(FindRomUsage(words, 0, 0x1B, 0x1234).Listed.size(), 0u);
}
