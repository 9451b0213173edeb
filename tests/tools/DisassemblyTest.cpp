#include "tools/common/Disassembly.h"

#include <gtest/gtest.h>

namespace {

const TCoeTable SmallTable = {
    {"NOP", TCoeKind::None, 0x0000, 0, 0},
    {"ADDWF", TCoeKind::TwoSplitAt7, 0x0100, 0x7F, 0x80},
    {"BSX", TCoeKind::TwoSplitAt6, 0x0200, 0x3F, 0x1C0},
    {"MOVLW", TCoeKind::One, 0x0400, 0xFF, 0},
    {"CALL", TCoeKind::Address, 0x1000, 0x7FF, 0},
};

std::string OneLine(std::uint16_t word, const TListingStyle &style, std::size_t wordCount = 0x2000) {
    std::vector<std::uint16_t> words(wordCount);
    words[0] = word;
    return Disassemble(words, SmallTable, style)[0].text;
}

} // namespace

TEST(CoeTable, IsReadWithDifferentHeaders) {
    std::string bytes = WriteCoeTable(SmallTable);
    EXPECT_EQ(ReadCoeTable(bytes), SmallTable);

    std::string records = bytes.substr(bytes.find("NOP"));
    EXPECT_EQ(ReadCoeTable(std::string("0123456789\x05\0", 12) + records), SmallTable)
        << "without a dot, the count is at offset 10";
    EXPECT_EQ(ReadCoeTable(std::string("V1.4\x05\0gap", 9) + records), SmallTable)
        << "a gap before the first record";
}

TEST(CoeTable, RejectsIncompleteAndEmptyTables) {
    std::string bytes = WriteCoeTable(SmallTable);
    for (std::size_t length = 0; length < bytes.size(); ++length)
        EXPECT_FALSE(ReadCoeTable(std::string_view(bytes).substr(0, length))) << length;
    EXPECT_FALSE(ReadCoeTable(WriteCoeTable({})));
}

TEST(Disassemble, FormatsAllKindsOfOperands) {
    struct {
        std::uint16_t word;
        TListingStyle style;
        const char *text;
    } cases[] = {
        {0x0000, {}, "NOP"},
        {0x01FA, {}, "ADDWF   $7a,$1"},
        {0x02EA, {}, "BSX     $2a,$3"},
        {0x04C3, {false, false, "0x"}, "MOVLW   0xc3"},
        {0x101A, {}, "CALL    $1A"},
        {0x101A, {false, true}, "CALL    _L1A"},
        {0x37FF, {true, true}, "dt\t\t$37ff"},
        {0x501A, {true, false}, "CALL    $81A"},
        {0x501A, {false, false}, "CALL    $1A"},
        {0x41FA, {true, false}, "ADDWF   $fa,$1"},
        {0x57FF, {true, true}, "CALL    $FFF"},
        {0x3FFF, {false, false, "0x"}, "dt\t\t0x3fff"},
    };
    for (auto &c : cases)
        EXPECT_EQ(OneLine(c.word, c.style), c.text);
    EXPECT_EQ(OneLine(0x101A, {}, 0x10), "101A") << "a jump to an address outside the image";
}

TEST(Disassemble, MarksJumpTargets) {
    auto lines = Disassemble({0x1002, 0x3FFF, 0x0000}, SmallTable, {});
    EXPECT_FALSE(lines[1].isTarget);
    EXPECT_FALSE(lines[1].known);
    EXPECT_TRUE(lines[2].isTarget);
    EXPECT_EQ(ListingLine(0x1A, 0x1002, lines[0].text), "00001A: 1002  CALL    $2\n");
}
