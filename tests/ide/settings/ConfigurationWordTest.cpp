#include "ide/settings/ConfigurationWord.h"

#include "ide/chip/ChipProperty.h"
#include "tests/Printers.h"

static _CfgNode Field(const char *name, int startBit, int bitCount, const QStringList &options = {}) {
    _CfgNode field;
    field.Name = name;
    field.StartBit = startBit;
    field.BitCount = bitCount;
    for (int value = 0; value < 1 << bitCount; ++value)
        field.Options.push_back({options.value(value, QString::number(value)), value});
    return field;
}

static TConfigObject Chip(int specialCase, const char *name = "Corvo01") {
    TConfigObject chip;
    chip.ChipName = name;
    chip.SYSCFGSize = 16;
    chip.SpecialCase1 = specialCase;
    chip.SpecialCase1Text = "given";
    chip.ConfigBits = {Field("PWRSAV", 12, 1),  Field("LVR", 10, 2),   Field("nREUSE", 9, 1),
                       Field("INT0EDGE", 8, 1), Field("MODE3V", 5, 1), Field("OTHER", 0, 4)};
    return chip;
}

static int IndexOf(const TConfigurationWord &word, const char *field) {
    int index = 0;
    while (word.Fields()[index].Name != field)
        ++index;
    return index;
}

// Checks that there is one message for each text in "said", and that the message contains this text. The
// texts are separated by "|".
static void ExpectSaid(const QStringList &messages, const char *said) {
    const QStringList parts = QString(said).split('|', Qt::SkipEmptyParts);
    ASSERT_EQ(messages.size(), parts.size()) << messages.join('\n').toStdString();
    for (int i = 0; i < parts.size(); ++i)
        EXPECT_TRUE(messages[i].contains(parts[i])) << messages[i].toStdString();
}

TEST(ConfigurationWord, SpecialCasesApplyAtOpeningAndAfterAnyChoice) {
    const struct {
        int SpecialCase, Before, After;
        const char *Said;
    } cases[] = {
        {0, 0x0120, 0x4120, ""},
        {0, 0x4100, 0x0100, ""},
        {1, 0x0100, 0x4100, ""},
        {1, 0x4120, 0x0120, ""},
        {2, 0x0120, 0x4120, ""},
        {2, 0x0100, 0x4100, ""},
        {2, 0x4320, 0x0300, ""},
        {3, 0x0900, 0x4500, "because IRCCLK is 8MHz"},
        {3, 0x4920, 0x0920, ""},
        {4, 0x7FF0, 0xBFF0, ""},
        {5, 0x0220, 0x0200, ""},
        {6, 0x0900, 0x4500, "\"3.1V, always enabled\""},
        {6, 0x0500, 0x4500, ""},
        {7, 0x0900, 0x4100, "IRCS is 12MHz"},
        {7, 0x4920, 0x0920, ""},
        {8, 0xFFF0, 0x3FF0, ""},
        {9, 0x0220, 0x0220, ""},
        {10, 0x0900, 0x4900, "LVRE should be changed"},
        {11, 0x0800, 0x0400, "can't use 2.2V"},
        {11, 0x0820, 0x0820, ""},
        {12, 0x0920, 0x0520, "can't use 2.1V"},
        {12, 0x0A20, 0x0A20, ""},
        {13, 0x0020, 0x0020, ""},
        {14, 0xFFF0, 0xFFF0, ""},
    };
    for (const auto &[specialCase, before, after, said] : cases) {
        SCOPED_TRACE(QString("%1 %2").arg(specialCase).arg(before, 0, 16).toStdString());
        TConfigObject chip = Chip(specialCase);
        TConfigurationWord word(chip, "Corvo01", "Corvo01", false);
        ExpectSaid(word.Open(before), said);
        EXPECT_EQ(word.ConfigValue, after);
        word.ConfigValue = before;
        ExpectSaid(word.Choose(IndexOf(word, "OTHER"), 0), said);
        EXPECT_EQ(word.ConfigValue, after);

        chip.SpecialCase1Text.clear();
        EXPECT_EQ(word.Open(before), QStringList());
        EXPECT_EQ(word.ConfigValue, before);
    }
}

TEST(ConfigurationWord, ChoiceCanChangeOtherFields) {
    const struct {
        int SpecialCase, Before;
        const char *Field;
        int Option, After;
        const char *Said;
        TSupplyVoltage Voltage;
    } cases[] = {
        {13, 0x0400, "MODE3V", 1, 0x0820, "since MODE3V is 3V", sv3V},
        {13, 0x0800, "MODE3V", 1, 0x0820, "", sv3V},
        {13, 0x0820, "MODE3V", 0, 0x0800, "", sv5V},
        {13, 0x0020, "LVR", 3, 0x0820, "since MODE3V is 3V", sv5V},
        {13, 0x0020, "LVR", 2, 0x0820, "", sv5V},
        {9, 0x1020, "LVR", 3, 0x1820, "since MODE3V is 3V", sv5V},
        {9, 0x1020, "LVR", 0, 0x0820, "since MODE3V is 3V|PWRSAV", sv5V},
        {9, 0x0000, "PWRSAV", 1, 0x0000, "PWRSAV", sv5V},
        {9, 0x0800, "PWRSAV", 1, 0x1800, "", sv5V},
        {5, 0x1020, "LVR", 1, 0x0400, "PWRSAV", sv5V}, // another rule has already selected 5V
        {5, 0x0000, "MODE3V", 1, 0x0800, "since MODE3V is 3V", sv5V},
    };
    for (const auto &[specialCase, before, field, option, after, said, voltage] : cases) {
        SCOPED_TRACE(
            QString("%1 %2 %3 %4").arg(specialCase).arg(before, 0, 16).arg(field).arg(option).toStdString());
        const TConfigObject chip = Chip(specialCase);
        TConfigurationWord word(chip, "Corvo01", "Corvo01", false);
        word.ConfigValue = before;
        ExpectSaid(word.Choose(IndexOf(word, field), option), said);
        EXPECT_EQ(word.ConfigValue, after);
        EXPECT_EQ(word.SupplyVoltage, voltage);
    }
}

TEST(ConfigurationWord, NoticesDependOnTheNameOrTheMappedChip) {
    const struct {
        const char *Name, *MappedChip;
        int SpecialCase;
        bool IsExternalC;
        const char *AtOpening, *Field;
        int Option;
        const char *AfterChoice;
    } cases[] = {
        {"Corvo70", "Corvo70", 14, false, "", "LVR", 2, "below 2MHz"},
        {"Corvo70", "Corvo70", 14, false, "", "LVR", 1, ""},
        {"TV1", "Corvo70", 14, false, "", "LVR", 3, "below 2MHz"},
        {"Corvo86", "Corvo86", 14, false, "3.1V", "LVR", 1, "3.1V"},
        {"Corvo75", "Corvo75", 14, false, "Remove nREUSE", "OTHER", 1, ""},
        {"Brant17A", "Brant17A", 14, true, "REUSE", "nREUSE", 0, "REUSE"},
        {"TV2", "Jolo02", 14, true, "REUSE", "nREUSE", 0, "REUSE"},
        {"TV2", "Jolo02", 14, false, "", "nREUSE", 0, ""},
        {"Corvo26", "Corvo26", 14, false, "", "INT0EDGE", 1, "Corvo26 can support"},
        {"Corvo26", "Corvo26", 9, false, "", "INT0EDGE", 1, "Corvo26 can|Corvo26 can"},
        {"Corvo26", "Corvo26", 14, false, "", "INT0EDGE", 0, ""},
        {"Corvo22", "Corvo22", 9, false, "", "INT0EDGE", 1, "Corvo22 can support"},
        {"TV3", "Corvo34", 14, false, "", "INT0EDGE", 1, "TV3 can support"},
        {"TV3", "Corvo35", 14, false, "", "INT0EDGE", 1, "Corvo35 can support"},
    };
    for (const auto &[name, mappedChip, specialCase, isExternalC, atOpening, field, option, afterChoice] :
         cases) {
        SCOPED_TRACE(QString("%1 %2 %3").arg(name, mappedChip, field).toStdString());
        const TConfigObject chip = Chip(specialCase, name);
        TConfigurationWord word(chip, name, mappedChip, isExternalC);
        ExpectSaid(word.Open(0), atOpening);
        ExpectSaid(word.Choose(IndexOf(word, field), option), afterChoice);
        EXPECT_EQ(word.ConfigValue & 0x4000, isExternalC ? 0x4000 : 0);
        const bool isLowVoltage = QString(name) == "Corvo70" && option == 2;
        ExpectSaid(word.NoticesAtCancel(), isLowVoltage ? "below 2MHz" : "");
    }

    const TConfigObject chip = Chip(9, "Corvo22");
    TConfigurationWord word(chip, "Corvo22", "Corvo22", false);
    word.Open(0x0200);
    EXPECT_EQ(word.ConfigValue, 0);
}

// In the field of this chip, the values of the options differ from their indexes.
TEST(ConfigurationWord, VoltageAndItsFieldAlwaysMatch) {
    TConfigObject chip;
    chip.SYSCFGSize = 14;
    chip.ConfigBits = {Field("3V/5V Selection", 6, 2)};
    chip.ConfigBits[0].Options = {{"5V", 2}, {"3V", 1}, {"1.8V", 0}};
    TConfigurationWord word(chip, "X", "X", false);
    word.SupplyVoltage = sv3V;
    for (const int value : {0x9040, 0x9080, 0x9000}) {
        word.Open(value);
        EXPECT_EQ(word.ConfigValue, value);
        EXPECT_EQ(word.SupplyVoltage, value == 0x9040 ? sv3V : sv5V);
    }
    word.ChooseVoltage(sv3V);
    EXPECT_EQ(word.ConfigValue, 0x9040);
    EXPECT_EQ(word.ValueText(), "1040");
    EXPECT_EQ(word.SystemBitsText(), "8000");
    word.Choose(0, 0);
    EXPECT_EQ(word.SupplyVoltage, sv5V);

    EXPECT_TRUE(word.CanChooseVoltage(sv5V));
    chip.EV_Voltage_5VText = "0";
    EXPECT_FALSE(word.CanChooseVoltage(sv5V));
    chip.SpecialCase1 = 9;
    chip.SpecialCase1Text = "9";
    EXPECT_FALSE(word.CanChooseVoltage(sv3V));
}

TEST(ConfigurationWord, ChipFor3VNeverGets5V) {
    TConfigObject chip;
    chip.EV_Voltage_5VText = "0";
    TConfigurationWord word(chip, "X", "X", false);
    word.SupplyVoltage = sv5V; // from the project file
    word.Open(0);
    EXPECT_EQ(word.SupplyVoltage, sv3V);
}

TEST(ConfigurationWord, SecondWordHasTheTrim) {
    TConfigObject chip = Chip(14);
    chip.TrimIRCFMethod = 5;
    chip.ConfigBits.back().Name = "IRCF";
    TConfigurationWord word(chip, "Corvo01", "Corvo01", false);
    word.BestIrcfOffset = 0x13;
    word.ConfigValue = 0x0015;
    word.Choose(IndexOf(word, "LVR"), 1);
    EXPECT_EQ(word.SecondConfigValue, 0x0433);
    EXPECT_EQ(word.ConfigValue, 0x0415) << "choosing another option changes the trim";
    word.Choose(IndexOf(word, "IRCF"), 2);
    EXPECT_EQ(word.SecondConfigValue, 0x0422);
    EXPECT_EQ(word.ConfigValue, 0x0412);

    chip.HasRegisterCalIRCF = true;
    word.SetBestIrcf(0x13);
    EXPECT_EQ(word.SecondConfigValue, 0x0433);
    EXPECT_EQ(word.ConfigValue, 0x0410) << "the trim is in the register, so these bits must be 0";

    chip.DefaultConfigValue = 0x0815;
    word.OpenDefault();
    EXPECT_EQ(word.SecondConfigValue, 0x0825);
    word.Choose(IndexOf(word, "LVR"), 1);
    EXPECT_EQ(word.SecondConfigValue, 0x0425) << "the next choice restores the old trim";

    TConfigurationWord other(chip, "Corvo39", "Corvo39", false);
    other.OpenDefault();
    other.SetBestIrcf(0x3);
    EXPECT_EQ(other.SecondConfigValue, -1) << "only a choice creates a second word";
    other.Choose(IndexOf(other, "LVR"), 1);
    other.SetBestIrcf(0x7);
    EXPECT_EQ(other.SecondConfigValue, 0x0427);
    EXPECT_EQ(other.ConfigValue, 0x0417);
}

TEST(ConfigurationWord, SetsTheOscillatorOfTheBoard) {
    TConfigObject chip = Chip(2);
    chip.IRC_OUT = 0x55;
    chip.IRC_OUT_Default = 0x40;
    EXPECT_EQ(OscillatorOutput(chip, 0x0120, sv5V), 0x0060);
    EXPECT_EQ(OscillatorOutput(chip, 0x0120, sv3V), 0x0160);
    EXPECT_EQ(OscillatorOutput(chip, 0x0320, sv5V), 0x0040);
    chip.SpecialCase1 = 1;
    EXPECT_EQ(OscillatorOutput(chip, 0x0120, sv5V), 0x0055);
}

TEST(ConfigurationWord, DefaultsOfTheSampleChipsBreakNoRule) {
    qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
    for (const char *name : {"Corvo01", "Corvo07", "Brant02"}) {
        TChipProperty chip;
        ASSERT_TRUE(chip.Load(PROGRAM_FOLDER "/ChipList/" + QString(name) + ".ic"));
        TConfigurationWord word(*chip.Config, name, name, false);
        word.SupplyVoltage = sv3V;
        EXPECT_EQ(word.OpenDefault(), QStringList());
        EXPECT_EQ(word.SupplyVoltage, sv5V) << "the configuration word selects 5V";
        EXPECT_EQ(word.ConfigValue, chip.Config->DefaultConfigValue);
    }
}
