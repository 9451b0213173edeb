#include "ide/board/EvConfigWord.h"
#include "ide/board/TrimProgram.h"
#include "ide/build/ToolOptions.h"
#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/UiProcess.h"
#include "ide/production/QtpRequest.h"
#include "ide/project/LoadedProject.h"
#include "ide/settings/ConfigurationWord.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "tests/Printers.h"

#include <QRegularExpression>
#include <QTemporaryDir>

// The table has one line for each chip, with these columns:
// - the name and the series of the chip
// - three columns for ProjectBuild, PiccProjectBuild and TranslatedBuild: the bits of the configuration word
//   that images contain. ABCD stands for the bits of ObjectDefault.
// - the configuration word and the last instruction of the trim program
// - five columns for EvChangeCFGCase 2 (with emulation chip 81, then A2), 3, 5 and 6: the configuration
//   word on the board if the project's word is C200. "-" means that the word on the board is C200, too.
// - all other rules that apply to the chip
static const QString ExpectedTable = R"(
Brant01  103  FFFF 3FFF FFFF  0100 lgoto  -    -    -    8200 -     banked, RP=0, PCLATH=0
Brant02  103  FFFF 3FFF FFFF  0100 goto   -    -    -    8200 -     banked, RP=0
Brant03  103  FFFF 3FFF FFFF  0100 goto   -    -    -    8200 -     banked, RP=0
Brant04  103  FFFF 3FFF FFFF  0100 goto   -    -    -    8200 -     banked, RP=0
Brant05  103  FFFF 3FFF FFFF  0100 goto   -    -    -    8200 -     banked, RP=0
Brant06  103  FFFF 3FFF FFFF  0100 goto   -    -    -    8200 -     banked, RP=0, PCLATH=0
Brant07  103  FFFF 3FFF FFFF  0100 goto   -    -    -    8200 -     banked, RP=0, PCLATH=0
Brant08  103  FFFF 3FFF FFFF  0100 goto   -    -    -    8200 -     banked, RP=0, PCLATH=0
Brant09  103  FFFF 3FFF FFFF  0100 goto   -    -    -    8200 -     banked, RP=0, PCLATH=0
Brant10  103  FFFF 3FFF FFFF  0100 goto   -    -    -    8200 -     banked, RP=0, PCLATH=0
Brant11  103  FFFF 3FFF FFFF  0100 lgoto  -    -    -    8200 -     banked, RP=0, PCLATH=0
Brant12  103  FFFF 3FFF FFFF  BFFF goto   -    -    -    8200 -     banked, RP=0, PCLATH=0
Brant13  103  FFFF 3FFF FFFF  BFFF goto   -    -    -    3DA0 -     banked, RP=0, PCLATH=0
Brant14  103  FFFF 3FFF FFFF  BFFF goto   -    -    -    3DA0 -     banked, RP=0, PCLATH=0
Brant15  103  FFFF 3FFF FFFF  BFFF goto   -    -    -    3DA0 -     banked, RP=0, PCLATH=0
Brant17  103  ABCD ABCD ABCD  0100 lgoto  -    -    -    8200 -     banked, RP=0, PCLATH=0, notice 4
Brant18  103  ABCD ABCD ABCD  BFFF lgoto  -    -    -    8200 -     banked, RP=0, PCLATH=0, notice 4
Corvo01  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     bit 15 off, copy
Corvo02  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     copy
Corvo03  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo04  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo05  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo07  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo08  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo09  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo10  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo11  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo12  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo13  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo15  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo16  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo18  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo20  101  FFFF 3FFF ABCD  0100 goto   4200 4200 -    8200 -
Corvo21  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo22  101  FFFF 3FFF ABCD  0100 goto   4500 4400 -    8200 -     bit 9 off, edge notices: 1
Corvo23  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 1
Corvo24  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo25  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     EEPROM registers
Corvo26  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo27  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo28  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo29  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo30  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo31  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo32  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo33  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo34  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo35  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo36  101  FFFF 3FFF ABCD  0100 goto   4500 C600 -    8200 -     edge notices: 2
Corvo39  101  FFFF 3FFF ABCD  0100 goto   -    -    1111 8200 -
Corvo42  101  FFFF 3FFF ABCD  0100 goto   -    -    1111 8200 -
Corvo43  101  FFFF 3FFF ABCD  0100 goto   -    -    1111 8200 -
Corvo44  101  FFFF 3FFF ABCD  0100 goto   -    -    1111 8200 -
Corvo47  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo53  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo61  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo62  101  FFFF 3FFF ABCD  0100 goto   D000 D000 D000 9000 D000  reset CFG
Corvo63  101  FFFF 3FFF ABCD  0100 goto   D000 D000 D000 9000 D000  reset CFG
Corvo64  101  FFFF 3FFF ABCD  0100 goto   D000 D000 D000 9000 D000  reset CFG
Corvo65  101  FFFF 3FFF ABCD  0100 goto   D000 D000 D000 9000 D000  reset CFG
Corvo66  101  FFFF 3FFF ABCD  0100 goto   D000 D000 D000 9000 D000  reset CFG
Corvo67  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo68  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo70  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo71  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     cpucks
Corvo72  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo73  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo74  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo75  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     notice 2
Corvo76  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     notice 3
Corvo77  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     notice 1
Corvo78  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     notice 1
Corvo86  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     notice 1
Corvo87  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     notice 1
Corvo88  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo89  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo90  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo92  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo93  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo94  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo95  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo96  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 8200
Corvo97  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 8200
Corvo98  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 8200
Corvo99  101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 8200
Corvo111 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo112 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo114 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo116 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo117 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo118 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo119 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo120 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo121 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo122 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Corvo123 101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Dorsa01  104  3FFF 3FFF 3FFF  0100 goto   -    -    -    8200 -     banked
Dorsa02  104  3FFF 3FFF 3FFF  0100 goto   -    -    -    8200 -     banked
Dorsa03  104  3FFF 3FFF 3FFF  0100 goto   -    -    -    8200 -     banked
Dorsa04  104  3FFF 3FFF 3FFF  0100 goto   -    -    -    8200 -     banked
Dorsa05  104  3FFF 3FFF 3FFF  0100 goto   -    -    -    8200 -     banked
Evron01    0  3FFF 3FFF 3FFF  0100 goto   -    -    -    8200 -
Evron04    0  3FFF 3FFF 3FFF  0100 goto   -    -    -    8200 -
Evron09    0  3FFF 3FFF 3FFF  0100 goto   -    -    -    8200 -
Holt04   201  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Holt05   201  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Holt07   201  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -     SPI clock
Jolo01   101  FFFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Jolo02   103  ABCD ABCD ABCD  BFFF lgoto  -    -    -    8200 -     banked, RP=0, PCLATH=0, P type, notice 4
Kelp01     0  3FFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Kelp02     0  3FFF 3FFF ABCD  0100 goto   -    -    -    8200 -
Kelp03     0  3FFF 3FFF ABCD  0100 goto   -    -    -    8200 -
)";

namespace {

class TModel {
public:
    explicit TModel(const QString &name) : m_Name(name) {
        m_Project.m_ChipType = name;
        m_Project.m_Compiler = "PICC";
        m_Project.SetChipSeriesFromName(name.left(name.indexOf(QRegularExpression("\\d"))), m_Ui);
        m_Chip.ChipName = name;
        m_Chip.RomSize = 0x1000;
        m_Chip.Config = std::make_unique<TConfigObject>();
        TConfigObject &config = *m_Chip.Config;
        config.ChipName = name;
        config.ICType = 10329;
        config.SYSCFGSize = config.DeviceIDLength = 16;
        config.ROMCompare16Bit = 1;
        config.ObjectDefault = 0xABCD;
        config.SpecialCase1 = 5;
        config.SpecialCase1Text = "5";
        config.ConfigBits = {{.Name = "INT0EDGE",
                              .StartBit = 8,
                              .BitCount = 1,
                              .Note = {},
                              .Options = {{"Falling", 0}, {"Rising", 1}}}};
    }

    QString Row() {
        const QStringList columns{m_Name.leftJustified(8),
                                  QString::number(m_Project.m_ChipSeries).rightJustified(3) + " ",
                                  KeptBits(ProjectBuild),
                                  KeptBits(PiccProjectBuild),
                                  KeptBits(TranslatedBuild) + " ",
                                  HexText(TrimProgramConfig(m_Name), 4),
                                  EndOfTrimProgram().leftJustified(5) + " ",
                                  WordOnBoard(2, 0x81),
                                  WordOnBoard(2, 0xA2),
                                  WordOnBoard(3),
                                  WordOnBoard(5),
                                  WordOnBoard(6) + " ",
                                  OtherRules().join(", ")};
        return columns.join(' ').remove(QRegularExpression(" +$"));
    }

private:
    QString KeptBits(const TBuildVariant &variant) {
        return HexText(variant.ConfigMask(m_Name, *m_Chip.Config), 4);
    }

    QString EndOfTrimProgram() {
        const QTemporaryDir folder;
        const auto program = MakeTrimProgram(folder.path(), m_Project, m_Chip, m_Name);
        const QByteArray source = ReadFile(program->AbsolutePath(program->m_MainFile)).value_or("");
        return source.trimmed().split('\t').last().split(' ').first();
    }

    QString WordOnBoard(int specialCase, int chipId = 0) {
        m_Project.m_ConfigValue = 0xC200;
        m_Project.m_TrimConfigValue = 0x1111;
        m_Chip.Config->EvChangeCFGCase = specialCase;
        const int word = EvConfigWord(m_Project, m_Chip, m_Name, chipId);
        return word == 0xC200 ? "-   " : HexText(word, 4);
    }

    QStringList OtherRules() {
        QStringList rules;
        if (IsBankedChip(m_Name)) rules << "banked";
        if (KeepsBankBitsZero(m_Name)) rules << "RP=0";
        if (KeepsPageBitsZero(m_Name, m_Chip.RomSize)) rules << "PCLATH=0";
        if (BlankConfigValue(*m_Chip.Config) != 0) rules << "P type";
        if (TToolOptions(m_Project, m_Chip, m_Ui).ConfigValue(0x0200) == 0) rules << "bit 9 off";
        if (!ConfigurationErrors(0xFFFF, *m_Chip.Config, m_Name).isEmpty()) rules << "reset CFG";
        if (LeavesBit15ToBoard(m_Name)) rules << "bit 15 off";
        if (RunsFromCopy(m_Name)) rules << "copy";
        if (HasEepromRegisters(m_Name)) rules << "EEPROM registers";
        if (HasFasterSpiClock(m_Name)) rules << "SPI clock";
        if (HasCpuClockBit(m_Name)) rules << "cpucks";
        QStringList notices;
        for (const int notice : ChipNotices(m_Project, m_Chip, m_Ui)) {
            rules << QString("notice %1").arg(notice);
            notices << GetLangImportantMessage(g_iLanguage, notice);
        }
        TConfigurationWord word(*m_Chip.Config, m_Name, m_Name, true);
        EXPECT_EQ(word.Open(0), notices) << "the project settings show other notices than the opened project";
        if (const qsizetype count = word.Choose(0, 1).size()) rules << QString("edge notices: %1").arg(count);
        return rules;
    }

    QString m_Name;
    TUiProcess m_Ui;
    TProjectManager m_Project;
    TChipProperty m_Chip;
};

} // namespace

TEST(ChipRules, EachModelHasItsRules) {
    QStringList table;
    for (const QString &line : ExpectedTable.split('\n'))
        table << (line.isEmpty() ? "" : TModel(line.section(' ', 0, 0)).Row());
    EXPECT_EQ(table.join('\n').toStdString(), ExpectedTable.toStdString()); // GoogleTest lists changed lines
}
