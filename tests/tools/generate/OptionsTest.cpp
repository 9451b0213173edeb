#include "tools/generate/Options.h"

#include <gtest/gtest.h>

#include <vector>

static const std::string Line =
    "-f C:\\my -Ircf\\DEBUGFILE\\a.cds -ChipName Corvo01 -IDEVersion v1.0.0 -ICType 0x2800 -DeviceIDLength "
    "16 "
    "-IDNumber $12 -ReuseMaxAddress 0x100 -ProductID 1 -ObjectDefault 0x3FFF -SegMax 20 -ComMax 4 -ROMSize "
    "4096 "
    "-IC_REUSE_BIT 4 -ConfigValue $3FF4 -SystemConfigOrValue abc -LibraryProtect 0 -Ircf   0x1A55 -DataRom 2 "
    "-DataRomStepRange 64 -DataRomAddr 4_7 -LibInforAddress  -1 ";

TEST(GenerateOptions, ReadsNamedOptionsOrAListOfValues) {
    TImageOptions named, listed;
    ASSERT_EQ(ReadOptions(std::vector{Line}, named), 0);
    EXPECT_EQ(named.InputPath, "C:/my -Ircf/DEBUGFILE/a.cds");
    EXPECT_EQ(named.ChipName, "Corvo01");
    EXPECT_EQ(named.IcType, 0x2800);
    EXPECT_EQ(named.ReuseMaxAddress, 0xFF);
    EXPECT_EQ(named.Config(), 16372);
    EXPECT_EQ(named.Ircf, 0x1A55);
    EXPECT_EQ(named.DataRom, 2);
    EXPECT_EQ(named.DataRomStepRange, 64);
    EXPECT_EQ(named.DataRomAddr, "4_7");
    EXPECT_EQ(named.LibInforAddress, -1);

    const std::vector<std::string> values = {"a.cds", "Corvo01", "v1", "1",  "2",  "3",    "0",
                                             "5",     "6",       "7",  "8",  "9",  "10",   "11",
                                             "12",    "13",      "14", "15", "16", "17_0", "18"};
    ASSERT_EQ(ReadOptions(values, listed), 0);
    EXPECT_EQ(listed.ReuseMaxAddress, 0);
    EXPECT_EQ(listed.RomSize, 9);
    EXPECT_EQ(listed.DataRomAddr, "17_0");
    EXPECT_EQ(listed.LibInforAddress, 18);
}

TEST(GenerateOptions, RejectsWrongCountsAndMissingNames) {
    TImageOptions options;
    for (auto [count, code] : {std::pair(0, -2), {2, -2}, {20, -2}, {22, -1}})
        EXPECT_EQ(ReadOptions(std::vector<std::string>(count, "1"), options), code) << count;
    EXPECT_EQ(ReadOptions(std::vector{Line.substr(0, Line.find("-DataRomAddr"))}, options), -2);
}
