#include "tools/dasm/Disassembler.h"
#include "tests/tools/Programs.h"
#include "tests/tools/TemporaryFolder.h"
#include "tools/common/CoeTable.h"
#include "tools/common/Files.h"
#include "tools/common/HexRecord.h"
#include "tools/common/Text.h"

#include <gtest/gtest.h>

#include <random>
#include <sstream>

using TWords = std::vector<std::uint16_t>;

class Dasm : public testing::Test {
protected:
    Dasm() {
        const TCoeTable table = {{"NOP", TCoeKind::None, 0, 0, 0},
                                 {"BTFSC", TCoeKind::TwoSplitAt7, 0x1800, 0x7F, 0x380},
                                 {"GOTO", TCoeKind::Address, 0x2800, 0x7FF, 0}};
        for (const char *chip : {"Corvo07.COE", "Brant02.COE"})
            Write(chip, WriteCoeTable(table));
    }
    void Write(const std::string &name, std::string_view content) {
        ASSERT_TRUE(WriteWholeFile(m_Folder / name, content));
    }
    std::string Read(const std::string &name) { return ReadWholeFile(m_Folder / name).value_or("(missing)"); }
    int Run(std::vector<std::string> arguments) {
        arguments[0] = m_Folder / arguments[0];
        m_Messages.str("");
        return DisassembleFile(ReadOptions(arguments), m_Folder.Path, m_Messages);
    }

    TemporaryFolder m_Folder;
    std::ostringstream m_Messages;
};

TEST_F(Dasm, WritesSourceAndListing) {
    Write("a.b.obj", std::string(32, 'x') + BytesOf(TWords{0x2803, 0x3FFF, 0x3FFE, 0x1A85, 0x281A}));
    Write("list", "DISASM COLLFILE\n-LST " + (m_Folder / "a.dlst") + "\n-H 40\n-ROMSIZE \n-h 0\n");
    ASSERT_EQ(Run({"a.b.obj", "-co", m_Folder / "list", "-other", "-l", "-H", "0", "-ROMSIZE", "5"}), 0);
    EXPECT_EQ(Read("a.b.$AS"), "\n;.CHIP  Corvo07\n\n\torg 0h\n\n"
                               "\tGOTO    _L3     \t\t; 0000, 2803\n"
                               "_L1:\n"
                               "\tdt\t\t$3fff       \t; 0001, 3fff\n"
                               "\tdt\t\t$3ffe       \t; 0002, 3ffe\n"
                               "_L3:\n"
                               "\tBTFSC   $5,$5   \t\t; 0003, 1a85\n"
                               "\t281A            \t\t; 0004, 281a\n");
    EXPECT_EQ(Read("a.dlst"), "--------------- ROM Code ---------------\n"
                              "000000: 2803  GOTO    _L3\n"
                              "000001: 3FFF  dt\t\t$3fff\n"
                              "000002: 3FFE  dt\t\t$3ffe\n"
                              "000003: 1A85  BTFSC   $5,$5\n"
                              "000004: 281A  281A\n");
    EXPECT_EQ(m_Messages.str(), "OK.\n\nOutput File : " + (m_Folder / "a.b.$AS") + "\n");
}

TEST_F(Dasm, ReadsPageFromWordsOfBrantChips) {
    TWords words(0x900);
    words[0] = 0x6801;
    Write("a.obj", BytesOf(words));
    ASSERT_EQ(Run({"a.obj", "-C", "brant02", "-X", "-O", m_Folder / "out.d/../b"}), -4);
    std::filesystem::create_directory(m_Folder / "out.d");
    Write("brant03.coe", Read("Brant02.COE"));
    for (const std::string chip : {"Brant02", "brant03"}) { // spelled as in the file names of the tables
        ASSERT_EQ(Run({"a.obj", "-C", Lowered(chip), "-X", "-O", m_Folder / "out.d/b"}), 0);
        EXPECT_TRUE(
            Read("out.d/b.$AS")
                .starts_with("\n;.CHIP  " + chip + "\n\n\torg 0h\n\n\tGOTO    0x801   \t\t; 0000, 6801\n"));
    }
}

TEST_F(Dasm, CollectionFileTakesPrecedenceOverCommandLine) {
    Write("other", "something else\n-CHIP Brant02\n");
    Write("list", "; DISASM COLLFILE\n-SOUF in.d\\x y\n-CHIP Brant02\n-CHIP Corvo01\n");
    auto read = [](std::vector<std::string> arguments) { return ReadOptions(arguments); };
    EXPECT_EQ(read({"a.obj", "-CO", m_Folder / "other"}).Chip, "Corvo07");
    EXPECT_EQ(read({"a.obj", "-H", " 32"}).HeaderLength, 32);

    const TDasmOptions options = read({"-CO", m_Folder / "list", "-C", "Corvo03", "-H", "-5", "-romsize"});
    EXPECT_EQ(options.Chip, "Brant02");
    EXPECT_EQ(options.SourcePath, "in.d/x y");
    EXPECT_EQ(options.OutputPath, "in.d/x y.$AS");
    EXPECT_EQ(options.HeaderLength, 0);
    EXPECT_FALSE(options.RomSize);
}

TEST_F(Dasm, ReadsHexFiles) {
    const std::string first = HexWordRecord(0, 0x1234) + "\r\n", end = std::string(HexEndRecord) + "\n";
    struct {
        const char *name;
        std::string text, romSize;
        std::size_t words; // 0: the file is rejected
        bool warns;
    } cases[] = {
        {"one word", first + end, "", 1, false},
        {"up to the last address", first + ":041FFE0012345678CB\n" + end, "", 0x2000, false},
        {"beyond it",
         first +
             ":061FFE0012345678000"
             "0C9\n" +
             end,
         "", 1, true},
        {"a larger ROM", first + HexWordRecord(0x3FFF, 1) + "\n", "16384", 0x4000, false},
        {"other records", "; note\n:020000040000FA\n" + first, "", 1, false},
        {"beyond 64K", first + ":020000040001F9\n" + first, "", 0, false},
        {"behind the end", first + end + HexWordRecord(7, 1), "", 1, false},
        {"damaged", first + ":02000100341200\n" + end, "", 0, false},
        {"cut off", first + HexWordRecord(1, 0x5678).substr(0, 11), "", 0, false},
        {"no data", end, "", 0, false},
        {"with blanks behind", first.substr(0, first.size() - 2) + " \r\n", "", 1, false},
        {"half a word", first + ":03000100341200B6\n" + end, "", 0, false},
    };
    for (auto &c : cases) {
        SCOPED_TRACE(c.name);
        TDasmOptions options;
        if (!c.romSize.empty()) options.RomSize = std::stoi(c.romSize);
        std::ostringstream messages;
        const auto words = ReadImage(c.text, options, messages);
        EXPECT_EQ(words ? words->size() : 0, c.words);
        EXPECT_EQ(words.value_or(TWords{0x1234}).at(0), 0x1234);
        EXPECT_EQ(messages.str(), c.warns ? "Warning : Address ( 2000 ) can't great than 1FFF in line 2\n"
                                            "The data will be skip.\n"
                                          : "");
    }
}

TEST_F(Dasm, EachErrorHasItsExitCode) {
    Write("a.obj", BytesOf(TWords{1, 2, 3}));
    Write("Bad.COE", "Instructions V1.0\xFF\xFFNOP");
    EXPECT_EQ(Run({"b.obj"}), -2);
    EXPECT_EQ(m_Messages.str(), "ERROR: File \"" + (m_Folder / "b.obj") + "\" Open Fail !\n");
    EXPECT_EQ(Run({"a.obj", "-C", "Bad"}), -3);
    EXPECT_EQ(m_Messages.str(), "Can not find Chip Bad in instruction table\n");
    EXPECT_EQ(Run({"a.obj", "-O", m_Folder / "no/b"}), -4);
    EXPECT_EQ(Run({"a.obj", "-H", "6"}), -5);

    EXPECT_EQ(Run({"a.obj", "-ROMSIZE", "4"}), 0);
    EXPECT_TRUE(m_Messages.str().starts_with("Warning : ROM size 4 is ignored: the image has 3 words\n"));
}

TEST_F(Dasm, FindsTablesInTheProgramFolder) {
    std::filesystem::create_symlink(PROGRAM_FOLDER "/dasm", m_Folder / "dasm");
    Write("a.obj", BytesOf(TWords{0}));
    const TRun run = RunProgram(m_Folder / "dasm", "'" + (m_Folder / "a.obj") + "' -C Corvo07");
    EXPECT_EQ(run.ExitCode, 0);
    EXPECT_EQ(run.Output, "\n\nHoltXX/CorvoXX DisAssembler V1.41, 2010/10~2014/4\n\nOK.\n\nOutput File : " +
                              (m_Folder / "a.$AS") + "\n");
    EXPECT_EQ(RunProgram("dasm", "").ExitCode, -1);
}

TEST_F(Dasm, SurvivesRandomInput) {
    std::mt19937 random(1);
    const std::string table = Read("Corvo07.COE"),
                      hex = HexWordRecord(0x1F0, 0x2803) + "\n" + HexWordRecord(1, 2);
    for (int run = 0; run < 200; ++run) {
        std::string image = run % 2 ? hex : std::string(random() % 100, 'x');
        for (char &c : image)
            if (random() % (run % 2 ? 30 : 1) == 0) c = random();
        std::string cutTable = table.substr(0, random() % 3 ? table.size() : random() % table.size());
        cutTable[random() % (cutTable.size() + 1)] = random();
        Write("Random.COE", cutTable);
        Write("a", image);
        const int code = Run({"a", "-C", "Random", "-L", "-ROMSIZE", std::to_string(random() % 60 - 5)});
        EXPECT_TRUE(code == 0 || code == -3 || code == -5) << code;
    }
}
