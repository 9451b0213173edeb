#include "ide/production/HexConversion.h"
#include "ide/chip/BinFile.h"
#include "tests/Printers.h"
#include "tools/common/HexRecord.h"
#include "tools/generate/ImageBuild.h"

#include <QFile>
#include <QTemporaryDir>

#include <sstream>

namespace {

using R = TChipRevision;
constexpr R To95{R::FirstRecord, "Corvo94", "Corvo95", 0x3FE, 0x201, 0x211},
    To04{R::EachRecord, "Corvo03", "Corvo04", 0x100A, 0x205, 0x305},
    To96{R::Block, "Corvo95", "Corvo96", 0x3FE, 0x211, 0x240},
    To98{R::Block, "Corvo95", "Corvo98", 0x3FE, 0x211, 0x340},
    To76{R::MovedBlock, "Corvo75", "Corvo76", 0x7FE, 0x109, 0x246};

QString Record(int address, int word) { return QString::fromStdString(HexWordRecord(address, word)); }
const QString End = ":00000001FF", Time = "20260102030405";

QStringList Convert(const R &revision, const QStringList &lines) {
    return ConvertHex(revision, lines, "V1.2.3", Time).Lines;
}

quint16 Sum(std::vector<std::uint16_t> words) {
    return TBinFile::Crc16Of14BitWords(words.data(), int(words.size()));
}

TEST(HexConversion, ChangesSingleRecords) {
    const QStringList code{Record(0, 0x1234), ":odd line"};
    EXPECT_EQ(Convert(To95, code + QStringList{Record(0x3FE, 0x2201), Record(0x3FE, 0x2201), End}),
              code + QStringList({":0203FE001122CA", Record(0x3FE, 0x2201), End}));
    EXPECT_EQ(Convert(To04, code + QStringList{Record(0x100A, 0x3A05), Record(0x100A, 0x3A05), End}),
              code + QStringList({":02100A00053BA4", ":02100A00053BA4", End}));
    EXPECT_EQ(Convert(To95, {Record(0x3FE, 0x2211), End}), QStringList()); // has already been converted
    EXPECT_EQ(Convert(To04, {Record(0x100A, 0x3A05), Record(0x100A, 0x3A06)}), QStringList());
    EXPECT_EQ(Convert(To04, code + QStringList{End}), QStringList());
    EXPECT_EQ(Convert(To04, code + QStringList{Record(0x100A, 0x3A05)}), QStringList()); // has no end record
    EXPECT_EQ(To96.OutputPath("/a.b/prog.hex"), "/a.b/prog_Corvo96.hex");
}

TEST(HexConversion, WritesANewConfigurationBlock) {
    const QStringList source{
        Record(0, 0x1234),     Record(0x3FC, 0x0A55), Record(0x3FD, 0x3FFF), Record(0x3FE, 0x3E11),
        Record(0x3FF, 0x1111), Record(0x400, 0x2222), Record(0x401, 0x3333), End};
    std::vector<std::uint16_t> words{0x1234, 0x2A55};
    const int program = Sum(words);
    QStringList expected{Record(0, 0x1234), ":0203FC00552A80", Record(0x3FD, program | 0x3000),
                         ":0203FE00403E7F", ":0203FF00FF3FBE"};
    const QByteArray stamp = "V1.2.3704216" + Time.toLatin1() + QByteArray(4, '\0');
    words.push_back(0);
    for (int i = 0; i < 30; i += 2)
        words.push_back(quint8(stamp[i]) | quint8(stamp[i + 1]) << 8);
    expected << Record(0x400, Sum(words));
    for (int i = 1; i < 16; ++i)
        expected << Record(0x400 + i, words[2 + i]);
    expected << End;
    EXPECT_EQ(Convert(To96, source), expected);
    EXPECT_EQ(expected[6], ":02040100563172");
    EXPECT_EQ(Convert(To98, source)[3], ":0203FE00403F7E");

    QStringList other = source;
    other[1] = Record(0x3FC, 0x1A55); // moves the checksum to the end of the block
    EXPECT_EQ(Convert(To96, other).mid(2, 1), QStringList(":0203FD00FF3FC0"));
    EXPECT_EQ(Convert(To96, other).value(4), Record(0x3FF, Sum({0x1234, 0x3A55})));
    EXPECT_EQ(Convert(To96, source.mid(0, 5) << End << "more").mid(4), QStringList({":0203FF00FF3FBE", End}));

    for (int missing = 1; missing < 5; ++missing) {
        QStringList cut = source;
        cut.removeAt(missing);
        EXPECT_EQ(Convert(To96, cut), QStringList()) << missing;
    }
    EXPECT_EQ(Convert(To96, {Record(0, 0x1234), End}), QStringList());
}

TEST(HexConversion, MovesTheConfigurationBlock) {
    const QStringList source{Record(0, 0x1234),     Record(0x7FC, 0x3FFF), Record(0x900, 0x3FFF),
                             Record(0xFFC, 0x3E5A), Record(0xFFD, 0x3FFF), Record(0xFFE, 0x3D09),
                             Record(0xFFF, 0),      Record(0x1000, 1),     End};
    const QStringList converted = Convert(To76, source);
    ASSERT_EQ(converted.size(), 1 + 4 + 16 + 1);
    EXPECT_EQ(converted.mid(0, 5), QStringList({Record(0, 0x1234), ":0207FC005A2E73", ":0207FD00FF3FBC",
                                                ":0207FE00463E75", Record(0x7FF, Sum({0x1234, 0x2E5A}))}));
    EXPECT_TRUE(converted[5].startsWith(":02080000"));
    EXPECT_EQ(converted.last(), End);

    QStringList used = source;
    used[1] = Record(0x7FC, 5);
    EXPECT_TRUE(ConvertHex(To76, used, "", Time).IsBlockInUse);
    EXPECT_EQ(Convert(To76, source.mid(0, 3)), QStringList());
    EXPECT_EQ(Convert(To76, source.mid(0, 4)), QStringList());
}

// Converts the file from a real build, whose program fills the ROM.
TEST(HexConversion, ConvertsTheFileOfARealBuild) {
    const QTemporaryDir folder;
    TImageOptions options;
    options.InputPath = folder.filePath("a.cds").toStdString();
    options.ChipName = "Corvo95";
    options.IdeVersion = "v1.2.3";
    options.DeviceIdLength = 4;
    options.IdNumber = 0x211;
    options.ObjectDefault = 0x3FFF;
    options.RomSize = 1020;
    options.ConfigValue = 0x0A55;
    QByteArray code("\xFC\x03\xFC\x03", 4);
    for (int i = 0; i < 1020; ++i)
        code.append(char(i)).append(char(i >> 8));
    QFile input(folder.filePath("a.cds"));
    ASSERT_TRUE(input.open(QFile::WriteOnly) && input.write(code) == code.size());
    input.close();
    std::ostringstream messages;
    ASSERT_EQ(BuildImages(options, false, "20260102030405", messages), 0) << messages.str();

    QFile hex(folder.filePath("a.hex"));
    ASSERT_TRUE(hex.open(QFile::ReadOnly));
    const QStringList source = QString::fromLatin1(hex.readAll()).split("\r\n", Qt::SkipEmptyParts),
                      converted = Convert(To96, source);
    ASSERT_EQ(converted.size(), 1024 + 16 + 1);
    EXPECT_EQ(converted.mid(0, 1020), source.mid(0, 1020));
    EXPECT_EQ(converted[1020], ":0203FC00552A80");
    EXPECT_EQ(converted[1022], Record(0x3FE, 0x240));
    EXPECT_EQ(converted[1024].left(9), ":02040000");
}

} // namespace
