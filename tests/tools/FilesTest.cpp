#include "tools/common/Files.h"
#include "tests/tools/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(Files, FailedWriteIsReportedAndLeavesNoFile) {
    TemporaryFolder folder;
    const std::string path = folder / "a.bin";
    ASSERT_TRUE(WriteWholeFile(path, std::string_view("\0\r\n", 3)));
    std::filesystem::permissions(path, std::filesystem::perms::owner_read);
    EXPECT_TRUE(WriteWholeFile(path, "new")) << "a write-protected file is replaced";
    EXPECT_EQ(ReadWholeFile(path), "new");

    std::filesystem::create_directories(folder / "taken/inside");
    EXPECT_FALSE(WriteWholeFile(folder / "taken", "x"));
    EXPECT_FALSE(WriteWholeFile(folder / "missing/a", "x"));
    EXPECT_FALSE(WriteWholeFile("/dev/full", "x"));
    EXPECT_FALSE(std::filesystem::is_regular_file("/dev/full"));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Path), {}), 2);

    EXPECT_EQ(ReadWholeFile(folder / "missing"), std::nullopt);
    EXPECT_EQ(ReadWholeFile(folder.Path), std::nullopt);
}

TEST(Files, WritingThroughALinkKeepsTheLink) {
    TemporaryFolder folder;
    std::filesystem::create_directories(folder / "far");
    std::filesystem::create_symlink("far/a.bin", folder / "a.bin"); // the target does not exist yet
    for (const char *content : {"old", "new"}) {
        ASSERT_TRUE(WriteWholeFile(folder / "a.bin", content));
        EXPECT_TRUE(std::filesystem::is_symlink(folder / "a.bin"));
        EXPECT_EQ(ReadWholeFile(folder / "far/a.bin"), content);
    }
}

TEST(Files, FindInFolderIgnoresCase) {
    TemporaryFolder folder;
    std::filesystem::create_directories(folder / "Chips/New");
    ASSERT_TRUE(WriteWholeFile(folder / "Corvo01.COE", ""));
    ASSERT_TRUE(WriteWholeFile(folder / "Chips/New/a.coe", ""));
    EXPECT_EQ(FindInFolder(folder.Path, "corvo01.coe"), folder / "Corvo01.COE");
    EXPECT_EQ(FindInFolder(folder / "Chips", "..\\chips\\NEW\\A.COE"), folder / "Chips/../Chips/New/a.coe");
    EXPECT_EQ(FindInFolder("elsewhere", folder / "Corvo01.COE"), folder / "Corvo01.COE");
    EXPECT_EQ(FindInFolder(folder.Path, "Corvo02.COE"), "");
    EXPECT_EQ(FindInFolder(folder / "missing", "Corvo01.COE"), "");
}

TEST(Files, SplitsLinesAndConvertsWords) {
    EXPECT_EQ(LinesOf("\xEF\xBB\xBF"
                      "a\r\n\nb\rc\n"),
              (std::vector<std::string_view>{"a", "", "b", "c"}));
    EXPECT_EQ(WordsOf("\x34\x12\xFF"), std::vector<std::uint16_t>{0x1234});
    EXPECT_EQ(BytesOf(std::vector<std::uint16_t>{0x3FFF}), "\xFF\x3F");
}
