#include "tools/generate/ImageBuild.h"
#include "tests/tools/Programs.h"
#include "tests/tools/TemporaryFolder.h"
#include "tools/common/Checksum.h"
#include "tools/common/Files.h"
#include "tools/common/HexRecord.h"
#include "tools/common/Text.h"

#include <gtest/gtest.h>

#include <random>
#include <sstream>

namespace fs = std::filesystem;
using TWords = std::vector<std::uint16_t>;

class ImageBuild : public testing::Test {
protected:
    ImageBuild() {
        fs::create_directories(m_Folder / "DEBUGFILE");
        m_Options.InputPath = m_Folder / "DEBUGFILE/prog.cds";
        m_Options.ChipName = "Corvo99";
        m_Options.IdeVersion = "v1.2.3";
        m_Options.DeviceIdLength = 8;
        m_Options.ObjectDefault = 0x3FFF;
        m_Options.ConfigValue = 0x1FF0;
        m_Options.SystemConfigOrValue = 0x0001;
        for (int i = 0; i < 40; ++i)
            m_Code.push_back(0x0100 + i);
    }

    int Build(bool hasBlankCode = false) {
        TWords file = {static_cast<std::uint16_t>(m_Code.size()), static_cast<std::uint16_t>(m_Code.size())};
        file.insert(file.end(), m_Code.begin(), m_Code.end());
        EXPECT_TRUE(WriteWholeFile(m_Options.InputPath, BytesOf(file)));
        return BuildImages(m_Options, hasBlankCode, "20260102030405", m_Messages);
    }
    int BuildRaw(const std::string &bytes) {
        m_Options.InputPath = m_Folder / "prog.bin";
        EXPECT_TRUE(WriteWholeFile(m_Options.InputPath, bytes));
        return BuildImagesFromBin(m_Options, "20260102030405", m_Messages);
    }

    std::string Output(const std::string &extension) {
        return ReadWholeFile(m_Folder / ("prog" + extension)).value_or("(missing)");
    }
    // Returns all words of an image, including the 16 words of its header.
    TWords Image(const std::string &extension) { return WordsOf(Output(extension)); }
    TWords HexWords() {
        TWords words;
        THexRecord record;
        const std::string text = Output(".hex");
        for (std::string_view line : LinesOf(text)) {
            EXPECT_EQ(ReadHexRecord(line, record), THexError::None) << line;
            if (record.Type == 0) {
                EXPECT_EQ(record.Address, static_cast<int>(words.size()));
                words.push_back(record.Data[0] | record.Data[1] << 8);
            }
        }
        return words;
    }

    TemporaryFolder m_Folder;
    TImageOptions m_Options;
    TWords m_Code;
    std::ostringstream m_Messages;
};

TEST_F(ImageBuild, WritesImageReportsAndHexFile) {
    ASSERT_EQ(Build(), 0);

    TWords covered = m_Code;
    covered.push_back(0x3FF1); // the configuration word with bit 13 set
    const std::uint16_t sum = ComputeImageChecksum(covered, 0x3FFF);
    const std::string header = "Corvo99v1.2.3";
    EXPECT_EQ(Output(".obj").substr(0, 16), header + std::string(3, '\0'));

    TWords words = m_Code;
    words.insert(words.end(), {0x3FFF, 0x3FFF, 0x3FFF, 0x3FFF, 0x1FF1, 0x3FFF, 0, sum});
    TWords image = Image(".obj");
    EXPECT_EQ(image[8], 0x1FF1);
    EXPECT_EQ(image[9], sum);
    EXPECT_EQ(TWords(image.begin() + 16, image.end()), words);
    EXPECT_EQ(Output(".otp"), Output(".obj"));
    EXPECT_EQ(Output(".mtp"), "(missing)");
    EXPECT_EQ(Output(".err"), "");

    // The HEX file ends with a build stamp, which has its own checksum. This checksum includes all words that
    // the image's checksum includes, and the stamp itself. The word that will contain the stamp's checksum is
    // 0 in this calculation.
    TWords hex = HexWords();
    ASSERT_EQ(hex.size(), words.size() + 16);
    EXPECT_EQ(TWords(hex.begin(), hex.end() - 16), words);
    TWords stamp(hex.end() - 16, hex.end());
    EXPECT_EQ(BytesOf(stamp).substr(2, 6), "v1.2.3");
    EXPECT_EQ(BytesOf(stamp).substr(14), std::string("20260102030405") + std::string(4, '\0'));
    covered.insert(covered.end(), stamp.begin(), stamp.end());
    covered[m_Code.size() + 1] = 0;
    EXPECT_EQ(stamp[0], ComputeImageChecksum(covered, 0x3FFF));
    EXPECT_TRUE(Output(".hex").ends_with("\r\n:00000001FF\r\n"));
    EXPECT_EQ(Output(".mess"), "ROM Range is 0x0000 ~ 0x0027\n1(3FFF) USE @ 0x0000 ~ 0x0027\n");
    EXPECT_TRUE(Output(".rom").starts_with("@0000 0100\n@0001 0101\n"));
}

TEST_F(ImageBuild, WritesMtpOrOtpImageDependingOnTheChip) {
    struct {
        const char *chip;
        int idLength, reuseMax, config;
        const char *made, *notMade;
        int firstWord;
    } cases[] = {
        {"Corvo99", 16, 0, 0, ".mtp", ".otp", 0x0100},
        {"Corvo61", 16, 0, 0, ".otp", ".mtp", 0x0100},
        {"Corvo99", 0, 0, 0, ".otp", ".mtp", 0x0100},
        {"Corvo99", 8, 15, 0, ".otp", ".mtp", 0x3FFF},    // a second program: the code moves up
        {"Corvo99", 8, 15, 0x10, ".otp", ".mtp", 0x0100}, // the reuse bit is set: a first program
    };
    for (auto &c : cases) {
        SCOPED_TRACE(std::string(c.chip) + " " + std::to_string(c.idLength));
        m_Options.ChipName = c.chip;
        m_Options.DeviceIdLength = c.idLength;
        m_Options.ReuseMaxAddress = c.reuseMax;
        m_Options.ReuseBit = 0x10;
        m_Options.ConfigValue = c.config;
        ASSERT_EQ(Build(), 0);
        EXPECT_EQ(Output(c.notMade), "(missing)") << "the file of an earlier build must be deleted";
        EXPECT_EQ(Image(c.made)[16], c.firstWord);
        EXPECT_EQ(HexWords()[0], c.firstWord);
    }
}

TEST_F(ImageBuild, SecondProgramOfBrantChipsIsMovedLess) {
    m_Options.ReuseMaxAddress = 15;
    ASSERT_EQ(Build(), 0);
    EXPECT_EQ(Image(".otp")[16 + 24], 0x0100);
    m_Options.ChipName = "Brant02";
    ASSERT_EQ(Build(), 0);
    EXPECT_EQ(Image(".otp")[16 + 16], 0x0100);
}

TEST_F(ImageBuild, OnlyRomWordsGetCheckBits) {
    m_Options.ChipName = "Dorsa01";
    m_Options.DeviceIdLength = 16;
    m_Options.RomSize = 44; // the ROM includes four words of the device ID
    m_Code = TWords(40, 0);
    ASSERT_EQ(Build(), 0);
    EXPECT_EQ(Image(".obj")[16], 0xC000);
    EXPECT_EQ(Image(".obj")[17], 0x8000);
    EXPECT_EQ(Image(".obj")[16 + 41], 0x3FFF);
    EXPECT_EQ(Image(".mtp")[16 + 41], 0x7FFF) << "in this image, the device ID has check bits, too";
    EXPECT_NE(Output(".rom").find("@0029 7FFF\n"), std::string::npos);
    EXPECT_EQ(HexWords()[41], 0x3FFF);
    EXPECT_EQ(Image(".mtp")[16 + 44], 0x3FFF);
}

TEST_F(ImageBuild, OnlyTheMtpImageContainsTheTrimWord) {
    m_Options.IcType = 0x2800;
    m_Options.DeviceIdLength = 16;
    m_Options.RomSize = 40;
    m_Options.Ircf = 0x1A55;
    ASSERT_EQ(Build(), 0);
    EXPECT_EQ(Image(".mtp")[16 + 40], 0x001A);
    EXPECT_EQ(HexWords()[40], 0x01FF);
}

TEST_F(ImageBuild, HexFileContainsTheDeviceIdAfterABlockOfZeros) {
    m_Options.IcType = 0x27091;
    m_Options.DeviceIdLength = 16;
    ASSERT_EQ(Build(), 0);
    const TWords image = Image(".mtp"), hex = HexWords();
    ASSERT_EQ(image.size(), 16u + 40 + 2044 + 16);
    ASSERT_EQ(hex.size(), 40u + 2044 + 16 + 16);
    EXPECT_EQ(TWords(hex.begin(), hex.end() - 16), TWords(image.begin() + 16, image.end()));
    EXPECT_EQ(BytesOf(hex).substr(2 * (hex.size() - 15), 6), "v1.2.3") << "the build stamp must be complete";
}

TEST_F(ImageBuild, ChecksAndRemovesReturnsAtTheEnd) {
    m_Options.IcType = 0x2729;
    m_Code.insert(m_Code.end(), {0x1800, 0x1234, 0x58AA, 0x1801});
    ASSERT_EQ(Build(), 0);
    EXPECT_EQ(Output(".err"), "Warning : Please check data in address 0x0029\n");
    EXPECT_EQ(Image(".obj").size(), 16u + 40 + 8);
}

TEST_F(ImageBuild, BlankCodeKeepsTheDeviceId) {
    ASSERT_EQ(Build(true), 0);
    TWords image = Image(".obj");
    EXPECT_EQ(TWords(image.begin() + 16, image.begin() + 56), TWords(40, 0x3FFF));
    EXPECT_EQ(image[16 + 44], 0x1FF1);
}

TEST_F(ImageBuild, ChecksumAcceptsRangesThatDoNotFitTheImage) {
    m_Options.DataRom = 100;
    m_Options.DataRomStepRange = 100;
    ASSERT_EQ(Build(), 0);
    EXPECT_EQ(Image(".obj")[9], ComputeImageChecksum(TWords{0x3FF1}, 0x3FFF));
    m_Options.DataRomStepRange = -0x7FFFFFFF;
    EXPECT_EQ(Build(), 0);

    m_Options.DataRom = 0;
    m_Options.ReuseMaxAddress = 49; // the address of the tenth word after the code
    ASSERT_EQ(Build(), 0);
    TWords covered = m_Code;
    covered.resize(50);
    covered.push_back(0x3FF1);
    EXPECT_EQ(Image(".obj")[9], ComputeImageChecksum(covered, 0x3FFF) | 0x3000);
}

TEST_F(ImageBuild, EachErrorHasItsExitCode) {
    ASSERT_EQ(Build(), 0);
    m_Options.RomSize = 80; // accepted, because the 40 code words have 80 bytes
    EXPECT_EQ(Build(), 0);
    m_Options.RomSize = 81;
    EXPECT_EQ(Build(), -41);
    EXPECT_EQ(Output(".hex"), "(missing)") << "the file of an earlier build must be deleted";
    m_Options.RomSize = 0;
    m_Options.DeviceIdLength = 0x7FFFFFFF;
    EXPECT_EQ(Build(), -40);

    m_Options.DeviceIdLength = 8;
    for (auto [extension, code] : {std::pair(".obj", -8), {".otp", -5}, {".hex", -4}}) {
        fs::create_directories(m_Folder / ("prog" + std::string(extension)) + "/x");
        EXPECT_EQ(Build(), code) << extension;
        fs::remove_all(m_Folder / ("prog" + std::string(extension)));
    }

    fs::resize_file(m_Options.InputPath, fs::file_size(m_Options.InputPath) - 2);
    EXPECT_EQ(BuildImages(m_Options, false, "", m_Messages), -41) << "an incomplete code file";

    m_Options.InputPath = m_Folder / "missing.cds";
    EXPECT_EQ(BuildImages(m_Options, false, "", m_Messages), -7);
    EXPECT_EQ(m_Messages.str(), "Open Error : " + m_Options.InputPath + "\n");
}

TEST_F(ImageBuild, RawImageContainsItsConfigurationWord) {
    m_Options.DeviceIdLength = 16;
    m_Options.RomSize = 80;
    ASSERT_EQ(BuildRaw(BytesOf(m_Code)), 0);
    EXPECT_EQ(Image(".obj")[9], ComputeImageChecksum({m_Code.data(), 37}, 0x3FFF));
    EXPECT_EQ(Output(".mtp"), Output(".obj"));
    EXPECT_EQ(HexWords().size(), 40u + 16 + 16);
    EXPECT_TRUE(Output(".mess").starts_with("ROM Range is 0x0000 ~ 0x0027\n"));

    EXPECT_EQ(BuildRaw(BytesOf(m_Code).substr(2)), -41);

    // Linked programs of this chip get a word with the oscillator's trim value after the ROM, but raw images
    // do not.
    m_Options.IcType = 0x2800;
    m_Options.RomSize = 40;
    ASSERT_EQ(BuildRaw(BytesOf(m_Code)), 0);
    EXPECT_EQ(Image(".mtp")[16 + 40], 0x01FF);
    m_Options.RomSize = 0;
    EXPECT_EQ(BuildRaw(BytesOf(m_Code).substr(1)), -41) << "the last word is incomplete";
}

TEST_F(ImageBuild, SurvivesRandomInput) {
    std::mt19937 random(1);
    const char *chips[] = {"Corvo99", "Dorsa01", "Brant17", "Corvo21", "Corvo111"};
    const int icTypes[] = {0, 0x2778, 0x2729, 0x2800, 0x2859, 0x27091};
    for (int run = 0; run < 300; ++run) {
        m_Options.ChipName = chips[random() % 5];
        m_Options.IcType = icTypes[random() % 6];
        m_Options.DeviceIdLength = random() % 34;
        m_Options.ReuseMaxAddress = random() % 3 ? 0 : random();
        m_Options.DataRom = random() % 3 ? 0 : random();
        m_Options.DataRomStepRange = random();
        m_Options.DataRomAddr = std::to_string(random() % 40 - 4) + "_" + std::to_string(random() % 40 - 4);
        std::string bytes(random() % 200, '\0');
        for (char &c : bytes)
            c = random();
        if (bytes.size() > 1) bytes[1] = random() % 2; // limits the word count to 511
        const bool isRaw = random() % 2;
        ASSERT_TRUE(WriteWholeFile(m_Options.InputPath, bytes));
        const int code = isRaw ? BuildImagesFromBin(m_Options, "", m_Messages)
                               : BuildImages(m_Options, false, "", m_Messages);
        if (code == 0)
            EXPECT_GE(HexWords().size(), m_Options.DeviceIdLength + 16u);
        else
            EXPECT_EQ(code, -41);
    }
}

TEST_F(ImageBuild, OnlyGenerateReadsBinFilesAsRawImages) {
    ASSERT_TRUE(WriteWholeFile(m_Folder / "DEBUGFILE/raw.BIN", BytesOf(TWords{1, 0, 7, 8})));
    auto run = [this](const char *program, const std::string &path) {
        return RunProgram(program,
                          "'-f " + path +
                              " -ChipName Corvo99 -IDEVersion v1.0.0 -ICType 0 -DeviceIDLength 4 -IDNumber 0 "
                              "-ReuseMaxAddress 0 -ProductID 0 -ObjectDefault 0x3FFF -SegMax 0 -ComMax 0 "
                              "-ROMSize 1 -IC_REUSE_BIT 0 -ConfigValue 0 -SystemConfigOrValue 0 "
                              "-LibraryProtect 0 -Ircf 0 -DataRom 0 -DataRomStepRange 0 -DataRomAddr 0_0 "
                              "-LibInforAddress 0'");
    };
    auto words = [this] { return WordsOf(ReadWholeFile(m_Folder / "raw.obj").value()).size() - 16; };
    EXPECT_EQ(run("generate", m_Folder / "DEBUGFILE\\raw.BIN").ExitCode, 0);
    EXPECT_EQ(words(), 4u + 4);
    EXPECT_EQ(run("otpmaker", m_Folder / "DEBUGFILE/raw.BIN").ExitCode, 0);
    EXPECT_EQ(words(), 1u + 4);

    const TRun missing = run("generate", m_Folder / "x.bin/a.cds");
    EXPECT_EQ(missing.ExitCode, -7);
    EXPECT_EQ(missing.Output, "Open Error : " + (m_Folder / "x.bin/a.cds") + "\n");
    EXPECT_EQ(RunProgram("generate", "a b c").ExitCode, -2);
}
