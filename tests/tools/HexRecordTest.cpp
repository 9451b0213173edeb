#include "tools/common/HexRecord.h"

#include <gtest/gtest.h>

TEST(HexRecord, WritesOneWord) {
    EXPECT_EQ(HexWordRecord(0x0010, 0x3FFF), ":02001000FF3FB0");
    EXPECT_EQ(HexWordRecord(0x0401, 0x3156), ":02040100563172");
}

TEST(HexRecord, ReadsValidRecordsAndReportsErrors) {
    struct {
        const char *line;
        THexError error;
    } cases[] = {
        {":02001000FF3FB0", THexError::None},
        {":02001000ff3fb0", THexError::None},
        {":00000001FF", THexError::None},
        {"02001000FF3FB0", THexError::StartSymbol},
        {"", THexError::StartSymbol},
        {":02001000FF3FB1", THexError::Checksum},
        {":02001000FF", THexError::Checksum},
        {":0200100GFF3FB0", THexError::Checksum}, // the checksum would be correct if "G" were read as 0
        {":", THexError::Length},
        {":02001000FF3FB0 ", THexError::Length},
    };
    for (auto &c : cases) {
        THexRecord record;
        EXPECT_EQ(ReadHexRecord(c.line, record), c.error) << c.line;
    }

    THexRecord record;
    ReadHexRecord(":041FFE0012345678CB", record);
    EXPECT_EQ(record.Address, 0x1FFE);
    EXPECT_EQ(record.Type, 0);
    EXPECT_EQ(record.Data, (std::vector<std::uint8_t>{0x12, 0x34, 0x56, 0x78}));
}
