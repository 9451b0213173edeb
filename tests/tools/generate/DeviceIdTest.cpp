#include "tools/generate/DeviceId.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

using TWords = std::map<int, int>; // some words of a device ID; the keys are their indexes

static TImageOptions Options(int length, int icType) {
    TImageOptions options;
    options.DeviceIdLength = length;
    options.IcType = icType;
    options.ConfigValue = 0x3FFB;
    options.IdNumber = 0x1234;
    options.ProductId = 0x0041;
    options.ObjectDefault = 0x3FFF;
    options.ReuseBit = 0x0004;
    options.DataRom = 3;
    options.DataRomAddr = "4_7";
    return options;
}

static std::vector<std::uint16_t> Expected(int length, int fill, const TWords &words) {
    std::vector<std::uint16_t> expected(length, fill);
    for (auto [index, word] : words)
        expected[index] = word;
    return expected;
}

TEST(DeviceId, WritesEachLayoutForFirstAndSecondPrograms) {
    constexpr int C = 0x5ABC;
    struct {
        const char *name, *chip;
        int length, icType, fill;
        TWords words;  // the words that do not depend on the program
        TWords plain;  // additional words for a first program
        TWords reused; // additional words for a second program in the same ROM
        int reusedSum; // the checksum in the header of a second program
    } cases[] = {
        {"4 words", "Corvo01", 4, 0, 0x3FFF, {{0, 0x3FFB}, {2, 0x1275}}, {{3, C}}, {{1, 0x7ABC}}, 0x7ABC},
        {"5 words", "Corvo01", 5, 0, 0x3FFF, {{1, 0x3FFB}, {2, 0x1234}, {3, 0x41}}, {{4, C}}, {{0, C}}, C},
        {"6 words", "Corvo01", 6, 0, 0x3FFF, {{2, 0x3FFB}, {4, 0x1275}}, {{5, C}}, {{3, 0x7ABC}}, 0x7ABC},
        {"8 words", "Corvo01", 8, 0, 0x3FFF, {{4, 0x3FFB}, {6, 0x1275}}, {{7, C}}, {{5, 0x7ABC}}, 0x7ABC},
        {"31 words", "Corvo01", 31, 0, 0x3FFF, {{15, 0x3FFB}, {25, 0x1275}}, {{23, C}}, {{24, 0x3ABC}}, C},
        {"16 plain", "Corvo01", 16, 0x27FF, 0x3FFF, {{0, 0x3FFB}, {10, 0x1275}}, {{8, C}}, {{9, 0x3ABC}}, C},
        {"16 type A",
         "Corvo01",
         16,
         0x2800,
         0x3FFF,
         {{0, 0x1FF}, {1, 0x3FFB}, {2, 0x1834}, {3, 0x3FF2}, {5, 0x41}, {10, 0x30}},
         {{6, C}},
         {{7, 0x1ABC}},
         C},
        {"16 type A, ID in the type",
         "Corvo01",
         16,
         0xA899,
         0x3FFF,
         {{0, 0x1FF}, {1, 0x3FFB}, {2, 0xA899}, {3, 0x3FF2}, {5, 0x41}, {10, 0x30}},
         {{6, C}},
         {{7, 0x1ABC}},
         C},
        {"16 type B",
         "Corvo01",
         16,
         0x2826,
         0x3FFF,
         {{0, 0x1FF}, {1, 0x3FFB}, {2, 0x1834}, {3, 0x3FF2}, {5, 0x41}, {10, 0x30}},
         {{6, C}},
         {{7, C}},
         C},
        {"16 type C",
         "Brant17v1.0.0",
         16,
         0x2826,
         0x3FFF,
         {{0, 0xFFFF}, {1, 0x3FFB}, {2, 0xF234}, {3, 0xFFFF}},
         {{5, C}},
         {{6, C}},
         C},
        {"32 plain", "Corvo01", 32, 0xA800, 0x3FFF, {{0, 0x3FFB}, {10, 0x1275}}, {{8, C}}, {{9, 0x3ABC}}, C},
        {"32 type D",
         "Brant08",
         32,
         0x2800,
         0xFFFF,
         {{0, 0}, {1, 0x3FFB}, {2, 0x1834}, {3, 2}, {4, 0}, {6, C}, {8, 0}, {9, 0}},
         {},
         {},
         C},
        {"32 type E",
         "Corvo01",
         32,
         0x2858,
         0x3FFF,
         {{0, 0x1FF}, {1, 0x3FFB}, {2, 0x1834}, {3, 0x3FF2}, {5, 0x41}, {6, C}, {10, 0x30}},
         {},
         {},
         C},
        {"32 type F",
         "Corvo01",
         32,
         0x28000,
         0xFFFF,
         {{0, 0},
          {1, 0x3FFB},
          {2, 0x1834},
          {3, 2},
          {4, 0},
          {5, 7},
          {6, C},
          {8, 0},
          {9, 0},
          {10, 0},
          {11, 0},
          {12, 0},
          {13, 0},
          {14, 0},
          {15, 0}},
         {},
         {},
         C},
        {"checksum first", "Corvo61", 3, 0, 0x3FFF, {{0, C}, {1, 0xF234}, {2, 0xFFFF}}, {}, {}, C},
        {"none", "Corvo01", 0, 0, 0, {}, {}, {}, C},
    };
    for (auto &c : cases) {
        SCOPED_TRACE(c.name);
        TImageOptions options = Options(c.length, c.icType);
        auto plain = c.words, reused = c.words;
        plain.insert(c.plain.begin(), c.plain.end());
        reused.insert(c.reused.begin(), c.reused.end());

        TDeviceId id = MakeDeviceId(options, c.chip, C, false);
        EXPECT_EQ(id.Words, Expected(c.length, c.fill, plain));
        EXPECT_EQ(id.Checksum, C);
        const auto config = std::ranges::find(id.Words, 0x3FFB);
        EXPECT_EQ(id.ConfigIndex, config == id.Words.end() ? -1 : config - id.Words.begin());

        options.ReuseMaxAddress = 0x3FF;
        id = MakeDeviceId(options, c.chip, C, false);
        EXPECT_EQ(id.Words, Expected(c.length, c.fill, reused));
        EXPECT_EQ(id.Checksum, c.reusedSum);
    }
}

TEST(DeviceId, OptionsThatChangeALayout) {
    auto words = [](TImageOptions options, const char *chip = "Corvo01", bool isRaw = false) {
        return MakeDeviceId(options, chip, 0x0123, isRaw).Words;
    };

    TImageOptions wide = Options(8, 0);
    wide.ObjectDefault = 0xFFFF; // with this value, the device ID only contains the checksum
    wide.ReuseMaxAddress = 0x3FF;
    EXPECT_EQ(words(wide), Expected(8, 0xFFFF, {{7, 0x0123}}));

    TImageOptions marked = Options(16, 0x2800);
    marked.LibInforAddress = 1;
    EXPECT_EQ(words(marked)[11], 0x01FF);
    EXPECT_EQ(words(marked)[0], 0x3FFF);
    marked.DataRom = 0;
    EXPECT_EQ(words(marked)[10], 0);
    marked.DataRomAddr = "0_0";
    EXPECT_EQ(words(marked)[10], 0x3FFF);

    EXPECT_EQ(words(Options(7, 0)), (std::vector<std::uint16_t>{0x3FFB, 0x3FFF, 0x1275, 0x0123, 0, 0, 0}));
    EXPECT_EQ(words(Options(32, 0x2800), "Brant08", true), words(Options(32, 0)));
    EXPECT_EQ(words(Options(4, 0x2847), "Corvo61", true), words(Options(4, 0)));
}
