#include "ide/production/ImageOptions.h"
#include "ide/chip/ChipProperty.h"
#include "tests/ide/ProgramFolder.h"
#include "tools/common/HexRecord.h"
#include "tools/generate/ImageBuild.h"

#include <sstream>

namespace {

class ImageOptions : public ProgramFolderTest {
protected:
    QString HexFile(const std::map<int, int> &words) {
        QByteArray text;
        for (const auto &[address, word] : words)
            text += QByteArray::fromStdString(HexWordRecord(address, word)) + "\r\n";
        return Write("a.hex", text + ":00000001FF\r\n");
    }
};

// The configuration word 0x3608 selects a second program in the same chip.
TEST_F(ImageOptions, FindsTheConfigurationWordOfOurBuilds) {
    const struct {
        const char *Chip;
        int Config, RomSize = 0;
    } cases[] = {{"Corvo01", 0x3618},
                 {"Corvo01", 0x3608},
                 {"Corvo07", 0x1810},
                 {"Corvo07", 0x1810, 0x8000}, // the configuration word is after the first 64 KB
                 {"Brant02", 0x5810}};
    for (const auto &[name, config, romSize] : cases) {
        TConfigObject chip(TChipProperty::FilePath(name));
        if (romSize) chip.RomSize = romSize;
        TImageOptions options;
        options.ChipName = name;
        options.IdeVersion = "v1.0.0";
        options.IcType = chip.ICType;
        options.DeviceIdLength = chip.DeviceIDLength;
        options.IdNumber = chip.IDNumber;
        options.ProductId = chip.ProductID;
        options.ObjectDefault = chip.ObjectDefault;
        // In the chip description, this value is a size, not the last address.
        options.ReuseMaxAddress = std::uint16_t(std::max(chip.ReuseMaxAddress - 1, 0));
        options.ReuseBit = chip.IC_REUSE_BIT;
        options.RomSize = chip.RomSize;
        options.ConfigValue = config;
        QByteArray code = QByteArray("\x34\x12").repeated(chip.RomSize + 2);
        code[0] = char(chip.RomSize), code[1] = char(chip.RomSize >> 8);
        code[2] = 0x10, code[3] = 0;
        options.InputPath = Write("b.cds", code).toStdString();
        std::ostringstream messages;
        ASSERT_EQ(BuildImages(options, false, "20260102030405", messages), 0) << messages.str();
        EXPECT_EQ(ConfigOfHexFile(File("b.hex"), chip, name), config) << name;
    }
    Dialogs.Answer("IC ID number is not match in hex file", mrOk);
    EXPECT_FALSE(
        ConfigOfHexFile(File("b.hex"), TConfigObject(TChipProperty::FilePath("Corvo01")), "Corvo01"));
    EXPECT_TRUE(Dialogs.Finished());
}

// Other tools create images with a different layout.
TEST_F(ImageOptions, FindsTheConfigurationWordOfOtherImages) {
    TConfigObject chip;
    chip.IDNumberText = "5";
    chip.IDNumber = 5;
    const struct {
        int IdLength, RomSize;
        const char *Name;
        int Config, Id;
    } cases[] = {{32, 4096, "Corvo07", 4096, 4106},
                 {16, 0x800, "Corvo75", 0x800, 0x80A},
                 {8, 2048, "Corvo75", 4092, 4094},
                 {8, 2048, "Corvo01", 2044, 2046}};
    for (const auto &[length, romSize, name, config, id] : cases) {
        chip.DeviceIDLength = length;
        chip.RomSize = romSize;
        EXPECT_EQ(ConfigOfHexFile(HexFile({{config, 0x1234}, {id, 0xFC05}}), chip, name), 0x1234) << name;
        Dialogs.Answer("IC ID number is not match in hex file", mrOk);
        EXPECT_FALSE(ConfigOfHexFile(HexFile({{config, 0x1234}, {id, 6}}), chip, name));
    }
    Dialogs.Answer("File is not exists", mrOk);
    EXPECT_FALSE(ConfigOfHexFile(File("missing.hex"), chip, "Corvo01"));
    Dialogs.Answer("IC ID number is not match in hex file", mrOk);
    EXPECT_FALSE(ConfigOfHexFile(Write("empty.hex", ""), chip, "Corvo01"));
    // The configuration word is intact, but a later line is damaged.
    const QByteArray whole = ReadFile(HexFile({{2044, 0x1234}, {2046, 5}})).value();
    Dialogs.Answer("Hex line checksum error, line: 3", mrOk);
    EXPECT_FALSE(
        ConfigOfHexFile(Write("damaged.hex", QByteArray(whole).replace("01FF", "01FE")), chip, "Corvo01"));
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
}

TEST_F(ImageOptions, ReadsProtectionAndReuse) {
    TConfigObject chip(TChipProperty::FilePath("Corvo07"));
    EXPECT_EQ(ProtectField(chip, 0x3810), 1);
    EXPECT_EQ(ReuseField(chip, 0x3810), -1);
    chip.ConfigBits = {{.Name = "PROTECT", .StartBit = 12, .BitCount = 2, .Note = {}, .Options = {}}};
    EXPECT_EQ(ProtectField(chip, 0x3810), 1);
}

} // namespace
