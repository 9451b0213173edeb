#include "ide/board/EvConfigWord.h"
#include "ide/chip/ChipProperty.h"
#include "ide/project/ProjectManager.h"
#include "tests/ScriptedDialogs.h"
#include "tests/ide/ProgramFolder.h"

class EvConfig : public testing::Test {
protected:
    EvConfig() {
        qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
        EXPECT_TRUE(Chip.Load(TChipProperty::FilePath("Corvo01")));
        qputenv("ZENTRA_HOME", Home.path().toUtf8());
        EXPECT_TRUE(QDir(Home.path()).mkdir("ChipList"));
    }
    ~EvConfig() override { qunsetenv("ZENTRA_HOME"); }

    int ValueOf(const QString &content) {
        // The IDE looks for "EVCfg_Corvo01.xml", ignoring case.
        EXPECT_TRUE(WriteFile(Home.filePath("ChipList/EVCFG_Corvo01.xml"), content.toUtf8()));
        return GetEVConfigValue(Project, Chip, "Corvo01");
    }
    static QString Entry(const char *name, int start, int length = 1) {
        return QString("<B><Name>%1</Name><StartBit>%2</StartBit><Length>%3</Length></B>")
            .arg(name)
            .arg(start)
            .arg(length);
    }

    QTemporaryDir Home;
    TChipProperty Chip;
    TProjectManager Project;
    TScriptedDialogs Dialogs;
};

TEST_F(EvConfig, EachEntrySetsItsBits) {
    Chip.Config->SYSCFGSize = 14;
    Chip.Config->IRCF_BitNumber = 5;
    Project.m_ConfigValue = 0xC0A0; // bits 15, 14, 7 and 5
    Project.m_BestIrcfValue = 0b10110;
    Project.m_DataROMSize = 6;
    const struct {
        QString Entries;
        int Word;
    } cases[] = {
        {"", 0},
        {Entry("IRCF", 0, 5), 0b10110},
        {Entry("IRCF", 0, 3), 0b101}, // takes the highest bits of the trim value
        {Entry("LSIZE", 4, 2) + Entry("CFG:5", 4), 0x10},
        {Entry("CFG:5", 4) + Entry("LPROT", 4), 0},
        {Entry("CFG:7~4", 8), 0xA00},
        {Entry("CFG:4~7", 8), 0},
        {Entry("IAPSIZE", 12, 2), 0x2000},
        {Entry("CFG:15~14", 0), 0},     // the chip does not have these bits
        {Entry("CFG:7~4", 14), 0x8000}, // only the lowest two bits fit into the word
        {Entry("CFG:7", 16), 0},        // starts after the end of the word
        {Entry("CFG:40~5", 0), 0b101},  // the same as 15~5
        {Entry("anything", 0, 16), 0},  // unknown entries are ignored
        {"<!-- what follows has no length --><B><Name>LSIZE</Name></B>", 0},
    };
    for (const auto &[entries, word] : cases)
        EXPECT_EQ(ValueOf("<R><!-- --><Chip>CORVO01</Chip><CFG>" + entries + "</CFG></R>"), word)
            << entries.toStdString();
    EXPECT_EQ(Dialogs.Said, QStringList());
}

TEST_F(EvConfig, ProjectWordIsUsedWithoutAValidFile) {
    Project.m_ConfigValue = 0x1234;
    Chip.Config->EvChangeCFGCase = 4;
    Dialogs.Answer("[Error] File", mrOk);
    EXPECT_EQ(EvConfigWord(Project, Chip, "Corvo01", 0x41), 0x1234);
    const std::pair<const char *, const char *> files[] = {
        {"<R><Chip>Corvo07</Chip></R>", "Chip name does not match"},
        {"<R><CFG><B><StartBit>x</StartBit></B></CFG></R>", "Load File"},
        {"<R><CFG>", "Load File"},
    };
    for (const auto &[file, message] : files) {
        Dialogs.Answer(message, mrOk);
        EXPECT_EQ(ValueOf(file), -1) << file;
    }
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(EvConfig, SomeChipsNeedAnotherWord) {
    Chip.Config->SubEVBoardID = 0x52;
    const struct {
        int Case;
        const char *Chip;
        int ChipId, Word, Expected;
    } cases[] = {
        {0, "Corvo01", 0x41, 0x3618, 0x3618}, {1, "Corvo10", 0x52, 0x3000, 0x3800},
        {1, "Corvo10", 0x52, 0x3400, 0x3400}, {1, "Corvo10", 0x51, 0x3000, 0x3000},
        {2, "Corvo23", 0x81, 0x3FFF, 0x7DFF}, {2, "Corvo22", 0xA2, 0x0200, 0x4400},
        {2, "Corvo23", 0xA2, 0x0200, 0x4600}, {2, "Corvo20", 0x00, 0x3FFF, 0x7BFF},
        {3, "Corvo39", 0x00, 0x1111, 0x2222}, {3, "Corvo40", 0x00, 0x1111, 0x1111},
        {5, "Brant13", 0x00, 0x0000, 0xBFA0}, {5, "Brant18", 0x00, 0xFFFF, 0xBFFF},
        {6, "Corvo96", 0x00, 0xFFFF, 0xBFFF}, {10, "Corvo95", 0x00, 0xFFFF, 0xFFFF},
        {0, "Corvo64", 0x00, 0x0200, 0x1000},
    };
    Project.m_TrimConfigValue = 0x2222;
    for (const auto &one : cases) {
        Chip.Config->EvChangeCFGCase = one.Case;
        Project.m_ConfigValue = one.Word;
        EXPECT_EQ(EvConfigWord(Project, Chip, one.Chip, one.ChipId), one.Expected)
            << one.Case << " " << one.Chip << " " << one.ChipId;
    }
}
