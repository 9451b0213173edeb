#include "ide/chip/BinFile.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

TEST(NumberTexts, AreRecognised) {
    struct {
        const char *text;
        bool decimal, hex, binary;
    } cases[] = {{"", false, false, false},    {"0101", true, true, true},  {"12", true, true, false},
                 {"12aF", false, true, false}, {"-1", false, false, false}, {" 1", false, false, false}};
    for (auto &c : cases) {
        EXPECT_EQ(IsDecimalString(QString(c.text)), c.decimal) << c.text;
        EXPECT_EQ(IsHexString(QString(c.text)), c.hex) << c.text;
        EXPECT_EQ(IsBinaryString(QString(c.text)), c.binary) << c.text;
    }
}

TEST(NumberTexts, AreConverted) {
    struct {
        const char *hex;
        int value;
    } cases[] = {{"1A", 26}, {"ff ", 255}, {"1G2", 1}, {"0x1A", 0}, {"", 0}, {"FFFFFFFF", -1}};
    for (auto &c : cases)
        EXPECT_EQ(TBinFile::HexTextToInt(QString(c.hex)), c.value) << c.hex;

    EXPECT_EQ(TBinFile::BinStrToInt(u""), 0);
    EXPECT_EQ(TBinFile::BinStrToInt(u"0001"), 1);
    EXPECT_EQ(TBinFile::GetBitWeight(24), 0x1000000);
    EXPECT_EQ(TBinFile::IntToBinStr(5, 8), "00000101");
    EXPECT_EQ(TBinFile::IntToBinStr(0x1FF, 8), "11111111");
    EXPECT_EQ(TBinFile::IntToBinStr(5, 0), "");
    EXPECT_EQ(TBinFile::IntToBinStr(5, 99).size(), 32);
    EXPECT_EQ(TBinFile::HexStrToBinStr("1a", "x"), "00011010");
    EXPECT_EQ(TBinFile::HexStrToBinStr("1g", "x"), "x");
    EXPECT_EQ(TBinFile::BinStrToHexStr("111111111", "x"), "1FF");
    EXPECT_EQ(TBinFile::BinStrToHexStr("0000", "x"), "0");
    EXPECT_EQ(TBinFile::BinStrToHexStr("012", "x"), "x");
    EXPECT_EQ(TBinFile::StrToHexText("AB\xC8"), "4142C8");

    const std::uint16_t words[] = {0x3132, 0x3334, 0x3536, 0x3738}, zero = 0;
    EXPECT_EQ(TBinFile::Crc16Of14BitWords(words, 4), 0x172D);
    EXPECT_EQ(TBinFile::Crc16Of14BitWords(&zero, 1), 0x000D);
    EXPECT_EQ(TBinFile::Crc16Of14BitWords(words, 0), 0x3FFF);
}

TEST(CopyFileWhole, KeepsTheOldFileIfItFails) {
    QTemporaryDir folder;
    QString a = folder.filePath("a"), b = folder.filePath("b");
    ASSERT_TRUE(WriteFile(a, QByteArray("1\0\r\n2", 5)) && WriteFile(b, "old"));
    EXPECT_FALSE(TBinFile::CopyFileWhole(a, b, true));
    EXPECT_FALSE(TBinFile::CopyFileWhole(folder.filePath("c"), b, false));
    EXPECT_FALSE(TBinFile::CopyFileWhole(a, folder.filePath("no/c"), false));
    EXPECT_EQ(ReadFile(b), QByteArray("old"));
    EXPECT_TRUE(TBinFile::CopyFileWhole(a, b, false));
    EXPECT_TRUE(TBinFile::CopyFileWhole(b, b, false));
    EXPECT_EQ(ReadFile(b), QByteArray("1\0\r\n2", 5));
}

TEST(PathTexts, KeepRelativeNames) {
    EXPECT_EQ(TBinFile::ExtractNameIfAbsolute("C:\\src\\main.c"), "main.c");
    EXPECT_EQ(TBinFile::ExtractNameIfAbsolute("\\\\server\\main.c"), "main.c");
    EXPECT_EQ(TBinFile::ExtractNameIfAbsolute("/src/main.c"), "main.c");
    EXPECT_EQ(TBinFile::ExtractNameIfAbsolute("src\\main.c"), "src\\main.c");
    EXPECT_EQ(TBinFile::ReplaceFileExt("C:\\p.d\\main", ".AERR"), "C:\\p.d\\main.AERR");
}
