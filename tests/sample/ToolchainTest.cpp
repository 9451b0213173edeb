#include <gtest/gtest.h>

#include <random>

#include "ide/emulator/Core.h"
#include "sample/toolchain/Assembler.h"
#include "sample/toolchain/Librarian.h"
#include "sample/toolchain/Linker.h"
#include "sample/toolchain/ObjectFile.h"
#include "tests/SampleProgram.h"
#include "tools/common/Disassembly.h"
#include "tools/common/Files.h"
#include "tools/common/Text.h"

namespace {

const std::string Tools = PROGRAM_FOLDER "/Library/CHIPLIB/";

// Runs the tools in a temporary folder. They run in the process of the test, so that sanitizers check them.
class Toolchain : public testing::Test {
protected:
    std::string Read(const std::string &name) { return ReadWholeFile(m_Folder + name).value_or("(no file)"); }
    void Write(const std::string &name, std::string_view text) {
        ASSERT_TRUE(WriteWholeFile(m_Folder + name, text));
    }

    // Returns the content of the error file, without the path of the folder.
    std::string AssembleSource(const std::string &source, const std::string &chip = "Corvo01",
                               const std::string &more = "", const std::string &name = "a") {
        Write(name + ".asm", source);
        Run(Assemble,
            m_Folder + name + ".asm\n-l\n-e " + m_Folder + name + ".AERR\n--cpu " + chip + "\n" + more);
        return WithoutFolder(Read(name + ".AERR"));
    }
    std::string LinkObjects(const std::string &objects, const std::string &chip = "Corvo01") {
        Run(Link, "-C " + Tools + chip + "_FalxXX.CFG\n--cpu " + chip + "\n--nullcode 3FFF\n" + objects +
                      "\n-o " + m_Folder + "p.cds\n" + Tools + "runtimeCorvo_" + chip + ".lib\n");
        return WithoutFolder(Read("p.LERR"));
    }
    void Run(int (*tool)(const TToolArguments &), const std::string &responseFile) {
        TToolArguments options = ReadResponseFile("--project-dir " + m_Folder + "\n" + responseFile);
        options.toolFolder = Tools;
        tool(options);
    }
    std::string WithoutFolder(std::string text) {
        for (auto at = text.find(m_Folder); at != text.npos; at = text.find(m_Folder))
            text.erase(at, m_Folder.size());
        return text;
    }
    std::vector<std::uint16_t> Words(const std::string &object = "a.o") {
        std::vector<std::uint16_t> words;
        for (const TSegment &segment : ReadObject(Read(object)).value_or(TObject()).segments)
            for (const TWord &word : segment.words)
                words.push_back(word.code);
        return words;
    }

    TemporaryFolder m_Temporary;
    const std::string m_Folder = m_Temporary / "";
};

std::vector<std::uint16_t> CodeOf(const std::string &codeFile) {
    auto words = WordsOf(ReadWholeFile(codeFile).value_or(""));
    words.erase(words.begin(), words.begin() + std::min<std::ptrdiff_t>(2, std::ssize(words)));
    return words;
}

} // namespace

TEST_F(Toolchain, EveryWordSurvivesDisassemblyAndAssembly) {
    for (const std::string chip : {"Corvo01", "Corvo09", "Brant02"}) {
        std::vector<std::uint16_t> words(0x4000);
        for (std::size_t i = 0; i < words.size(); ++i)
            words[i] = static_cast<std::uint16_t>(i);
        const auto table = ReadCoeFile(Tools + chip + ".COE");
        ASSERT_TRUE(table);
        for (const char *prefix : {"$", "0x"}) {
            std::string source = "\torg 0h\n";
            for (const auto &line : Disassemble(words, *table, {HasPagedWords(chip), false, prefix}))
                source += "\t" + line.text + "\n";
            EXPECT_EQ(AssembleSource(source, chip), "");
            EXPECT_EQ(Words(), words) << chip;
        }
    }
}

TEST(SampleChips, SimulatorKnowsEveryInstruction) {
    int tables = 0;
    for (const auto &file : std::filesystem::directory_iterator(Tools)) {
        if (file.path().extension() != ".COE") continue;
        ++tables;
        const auto table = ReadCoeFile(file.path());
        ASSERT_TRUE(table) << file.path();
        for (const TCoeEntry &entry : *table)
            EXPECT_TRUE(FindInstruction(std::string_view(entry.mnemonic)))
                << file.path().filename() << ": " << entry.mnemonic;
    }
    EXPECT_GT(tables, 0);
}

TEST(SampleChips, CHeadersDeclareAllNamesOfTheAssemblerIncludes) {
    const std::string folder = PROGRAM_FOLDER "/Include/", include = *ReadWholeFile(folder + "Corvo01.inc"),
                      header = *ReadWholeFile(folder + "Velmor_Corvo01.h");
    EXPECT_TRUE(Contains(header, "// LCDDUTY: bits 0 to 1 of LCDCTL "));
    for (const std::string_view line : LinesOf(include))
        if (const auto end = line.find(' '); Contains(line, " EQU ")) {
            EXPECT_TRUE(Contains(header, " " + std::string(line.substr(0, end)))) << line;
        }
}

TEST_F(Toolchain, CodeWordsOfBankedChipsContainThePage) {
    EXPECT_EQ(AssembleSource("bsx 0x65,3\n movwf 0xFF\n lcall $900\n goto 0x1ABC\n movlw -1\n", "Brant02"),
              "");
    EXPECT_EQ(Words(), (std::vector<std::uint16_t>{0x5AE5, 0xC0FF, 0x6100, 0xEABC, 0x33FF}));
    LinkObjects("a.o", "Brant02");
    EXPECT_NE(Read("p.dlst").find("LCALL   $900\n"), std::string::npos)
        << "CALL would add the page from PCLATH";
}

TEST_F(Toolchain, ReportsErrorsWithFileAndLine) {
    struct {
        const char *source, *errors;
    } cases[] = {
        {"nop\n movlw 0x100\n", "a.asm(2): Error: \"0x100\" is out of range\n"},
        {"addwf 5\n", "a.asm(1): Error: wrong number of operands for ADDWF; expected 2\n"},
        {"bsf 0x80,1\n bsf 1,8\n",
         "a.asm(1): Error: \"0x80\" is out of range\na.asm(2): Error: \"8\" is out of range\n"},
        {"x: nop\nX: nop\n", "a.asm(2): Error: \"X\" is already defined\n"},
        {"/* two\nlines */ frob 1\n", "a.asm(2): Error: unknown instruction \"frob\"\n"},
        {"FADE\n1f\n0F\nfade\nadd\nADD\n",
         "a.asm(4): Error: unknown instruction \"fade\"; if it is a label, add \":\"\n"
         "a.asm(5): Error: unknown instruction \"add\"; if it is a label, add \":\"\n"
         "a.asm(6): Error: unknown instruction \"ADD\"; if it is a label, add \":\"\n"},
        {"movlw (1+2\n", "a.asm(1): Error: expected \")\"\n"},
        {".include \"none.inc\"\n", "a.asm(1): Error: cannot find \"none.inc\"\n"},
        {".include \"a.asm\"\n", "a.asm(1): Error: \"a.asm\" includes itself\n"},
        {".org later\nx: nop\nlater .equ 4\n goto x\n",
         "a.asm(2): Error: address depends on a name that is defined later\n"},
        {".org 0x1000\n nop\n nop\n", "a.asm(2): Error: code does not fit into the ROM (4096 words)\n"},
        {".org 0x800\nfar: call far\n call far\n",
         "a.asm(2): Error: address 0x0800 is out of range for CALL (maximum 0x07FF)\n"},
        {"nop\n/* nop\n nop\n", "a.asm(2): Error: unterminated comment\n"},
        {".include\nloop nop\nsize: .equ 1\n movlw #1\n incf 5\uFF0CF\nmy-loop: nop\n",
         "a.asm(1): Error: expected file name after \".include\"\n"
         "a.asm(2): Error: unknown instruction \"loop\"; if it is a label, add \":\"\n"
         "a.asm(3): Error: expected name without \":\" before \".equ\"\n"
         "a.asm(4): Error: unexpected \"#1\"\n"
         "a.asm(5): Error: wrong number of operands for INCF; expected 2 (non-ASCII character in this line)\n"
         "a.asm(6): Error: invalid label \"my-loop:\"\n"},
        {"goto nowhere\n", "a.asm(1): Error: \"nowhere\" is not defined\n"},
    };
    for (auto &c : cases) {
        EXPECT_EQ(AssembleSource(c.source, "Corvo01", "--romsize 4096\n--ignore-autoimport\n"), c.errors)
            << c.source;
        EXPECT_EQ(Read("a.o"), "(no file)") << "a source with errors must not create an object file";
    }
    std::string large;
    while (large.size() < 4 * 0x4010)
        large += "nop\n";
    EXPECT_EQ(AssembleSource(large), "a.asm(16385): Error: section is too large\n");
    EXPECT_EQ(AssembleSource(large, "Corvo01", "--romsize 4096\n"),
              "a.asm(4097): Error: code does not fit into the ROM (4096 words)\n");
}

TEST_F(Toolchain, LinksSourcesAndTheLibraryRoutinesTheyUse) {
    AssembleSource("start: call multiply\n call 2+(other-1)\n goto $-2\n", "Corvo01", "", "a");
    AssembleSource(".org 2\n.dt other, 0x1234\n.org 6\nother: nop\n.end\nnonsense", "Corvo01", "", "b");
    EXPECT_EQ(LinkObjects("a.o\nb.o"), "LINK: Assignment the start address 0x0024\n"
                                       "a.asm(1): Warning: the chip starts at address 0, but this code does "
                                       "not fit there; begin with \".org 0\" and a jump, and write another "
                                       "\".org\" before this code\n");

    const auto code = CodeOf(m_Folder + "p.cds");
    ASSERT_EQ(code.size(), 0x1000u);
    const std::vector<std::uint16_t> first(code.begin(), code.begin() + 12);
    EXPECT_EQ(first, (std::vector<std::uint16_t>{0x3FFF, 0x3FFF, 6, 0x1234, 0x3FFF, 0x3FFF, 0, 0x300A, 0x3007,
                                                 0x2007, 0x0121, 0x0122}))
        << "segments with an address keep it, the others fill the gaps";
    AssembleSource("goto start\n", "Corvo01", "", "c");
    EXPECT_EQ(LinkObjects("a.o\nb.o\nc.o"), "LINK: Assignment the start address 0x0024\n")
        << "the jump is at address 0, so the chip starts with the main file";
}

TEST_F(Toolchain, CalculatesWithOneByteOfAnAddress) {
    AssembleSource(" movlw high(near)+1\n movlw high(far)+1\n movlw LOW(far+1)-1\n movlw 9-high(0x2FF)\n"
                   "near: nop\n");
    AssembleSource(".org 0x4FF\nfar: nop\n", "Corvo01", "", "b");
    EXPECT_EQ(LinkObjects("a.o\nb.o"), "LINK: Assignment the start address 0x0020\n");
    auto code = CodeOf(m_Folder + "p.cds");
    code.resize(4);
    EXPECT_EQ(code, (std::vector<std::uint16_t>{0x3B01, 0x3B05, 0x3BFF, 0x3B07}));
}

TEST_F(Toolchain, LeavesFilesNextToListedObjectsAlone) {
    const TemporaryFolder drivers;
    AssembleSource("nop\n");
    ASSERT_TRUE(WriteWholeFile(drivers / "lcd.o", Read("a.o")));
    ASSERT_TRUE(WriteWholeFile(drivers / "lcd.equ", "ON .equ 1\n"));
    EXPECT_EQ(LinkObjects("a.o\n" + (drivers / "lcd.o")), "LINK: Assignment the start address 0x0020\n");
    EXPECT_EQ(ReadWholeFile(drivers / "lcd.equ"), "ON .equ 1\n");
    EXPECT_NE(Read("a.equ"), "(no file)");
}

TEST_F(Toolchain, ReportsLinkErrors) {
    AssembleSource("nop\n call nowhere\n", "Corvo01", "", "a");
    EXPECT_EQ(LinkObjects("a.o\nmissing.o"), "LINK: Error: cannot read \"missing.o\"\n");
    EXPECT_EQ(LinkObjects("a.o"), "a.asm(2): Error: \"nowhere\" is not defined\n");
    EXPECT_EQ(Read("p.cds"), "(no file)");

    AssembleSource("call far\n call far+1\n");
    AssembleSource(".org 0x900\nfar: nop\n ret\n", "Corvo01", "", "b");
    EXPECT_EQ(LinkObjects("a.o\nb.o"),
              "a.asm(1): Error: address 0x0900 is out of range for CALL (maximum 0x07FF)\n");

    AssembleSource(".org 4\n nop\n", "Corvo01", "", "my first");
    AssembleSource("\n.org 3\n nop\n ret\n", "Corvo01", "", "b");
    EXPECT_EQ(LinkObjects("my first.o\nb.o"),
              "LINK: Error: Program Address Conflict or Overlap, see p.CFT\n");
    EXPECT_EQ(WithoutFolder(Read("p.CFT")), "my*first.asm 2 word 0000 at 0004\nb.asm 4 word 0003 at 0004\n");
}

TEST_F(Toolchain, LibrarianAddsReplacesAndDeletesObjects) {
    AssembleSource("nop\n", "Corvo01", "", "a");
    AssembleSource("ret\n", "Corvo01", "", "b");
    const std::string library = m_Folder + "own.lib";
    EXPECT_EQ(MaintainLibrary("a", library, {m_Folder + "a.o", m_Folder + "b.o"}), 0);
    EXPECT_EQ(MaintainLibrary("a", library, {m_Folder + "a.o"}), 0);
    EXPECT_EQ(MaintainLibrary("d", library, {"b.o"}), 0);
    const auto members = ReadLibrary(Read("own.lib"));
    ASSERT_TRUE(members);
    ASSERT_EQ(members->size(), 1u);
    EXPECT_EQ(members->front().name, "a.o");
    EXPECT_EQ(members->front().content, Read("a.o"));
    EXPECT_NE(MaintainLibrary("d", library, {"b.o"}), 0);
    EXPECT_NE(MaintainLibrary("l", m_Folder + "a.o", {}), 0);
}

TEST_F(Toolchain, AWarningDoesNotStopTheBuild) {
    EXPECT_EQ(AssembleSource("\n.dt 0x7FFF\n.dt -8192, -10000\n"),
              "a.asm(2): Warning: \"0x7FFF\" is truncated to 14 bits\n"
              "a.asm(3): Warning: \"-10000\" is truncated to 14 bits\n");
    EXPECT_EQ(AssembleSource(".dt 0x7FFF\n", "Brant02"), "");
    EXPECT_EQ(Words(), std::vector<std::uint16_t>{0x7FFF});
    EXPECT_EQ(AssembleSource("nop\n", "Falx99"),
              "a.asm(1): Error: no instruction table for chip \"Falx99\"\n");
}

// The build passes many options, uses CR LF as line endings, and writes the names of source files in any
// letter case.
TEST_F(Toolchain, AcceptsTheResponseFilesOfTheBuild) {
    std::filesystem::create_directories(m_Folder + "DEBUGFILE");
    Write("Main.ASM", ".include \"regs.INC\" /* two\nlines */ .case on \nloop:\n\tbsf "
                      "port,RAMBANKS-1\n\tnop\n\tgoto loop\n");
    Write("Regs.inc", "port EQU 5\nRAMBANKS equal __RAMBANK_SIZE__\n");
    const std::string stem = m_Folder + "DEBUGFILE/main", project = m_Folder + "DEBUGFILE/demo";
    Run(Assemble, m_Folder +
                      "main.asm\r\n-l\r\n-D __RAMBANK_SIZE__=2\r\n--cpu Brant02\r\n--defineoldstyle\r\n-e " +
                      stem + ".AERR\r\n--romsize 4096\r\n--ignore-autoimport\r\n--romsize 2048*65535\r\n-I " +
                      m_Folder + "\r\n\r\n");
    EXPECT_EQ(Read("DEBUGFILE/main.AERR"), "");
    Run(Link, "-C " + Tools + "Brant02_FalxXX.CFG\r\n--cpu Brant02\r\n--nullcode    0\r\n--list " + project +
                  ".dlst\r\n-Ln " + project + ".LBL\r\n-v\r\n--mapfile " + project + ".map\r\n--dbgfile " +
                  project + ".dbg\r\n-e " + project + ".LERR\r\n-A1 \r\nMain.o\r\n-o " + project +
                  ".cds\r\n" + Tools + "runtimeCorvo_Brant02.lib\r\nsettings.INI\r\n");
    EXPECT_EQ(Read("DEBUGFILE/demo.LERR"), "LINK: Assignment the start address 0x0020\n");
    EXPECT_TRUE(Read("DEBUGFILE/demo.cds")
                    .starts_with(BytesOf(std::vector<std::uint16_t>{0x1000, 3, 0x1245, 0, 0x2800, 0})));
    for (const char *extension : {".dlst", ".LBL", ".map", ".dbg"})
        EXPECT_NE(Read(std::string("DEBUGFILE/demo") + extension), "(no file)");
}

TEST_F(Toolchain, FindsItsTablesIfStartedThroughPath) {
    Write("a.asm", "nop\n");
    Write("options", m_Folder + "a.asm\n--cpu Corvo01\n-e " + m_Folder + "a.AERR\n");
    const std::string call = "Fennasm --collectivefile '" + m_Folder + "options'";
    EXPECT_EQ(RunProgram("/usr/bin/env", "PATH='" + Tools + "' " + call).ExitCode, 0);
}

// Uses source files, objects and libraries with random changes. The results do not matter, but the tools must
// not crash or hang.
TEST_F(Toolchain, SurvivesDamagedInput) {
    const std::string source = *ReadWholeFile(SOURCE_FOLDER "/sample/projects/DigitCounter/main.asm");
    const std::string includes = "-I " PROGRAM_FOLDER "/Include\n";
    AssembleSource(source, "Corvo01", includes);
    const std::string object = Read("a.o"), options = "-C x\n--cpu Corvo01\n--nullcode 3FFF\na.o\n-o p.cds\n";
    std::mt19937 random(1);
    auto damaged = [&](std::string text) {
        for (int i = 0; i < 4; ++i) {
            const auto at = random() % text.size();
            if (random() % 2)
                text[at] = static_cast<char>(random());
            else
                text.replace(at, random() % 8, text.substr(random() % text.size(), random() % 40));
        }
        return text;
    };
    for (int i = 0; i < 100; ++i) {
        AssembleSource(damaged(source), "Corvo01", includes);
        Write("a.o", damaged(object));
        LinkObjects("a.o");
        Write("own.lib", damaged(WriteLibrary({{"a.o", object}})));
        LinkObjects("own.lib");
        ReadResponseFile(damaged(options));
    }
}

TEST(SampleProgram, IsLinkedWithoutWarnings) {
    for (const auto &project : std::filesystem::directory_iterator(SOURCE_FOLDER "/sample/projects")) {
        if (!project.is_directory()) continue;
        const TSampleProgram program(project.path().filename(), "Corvo01");
        const std::string messages = ReadWholeFile(program.DebugFile(".LERR")).value_or("");
        EXPECT_TRUE(messages.starts_with("LINK: Assignment the start address 0x")) << messages;
        EXPECT_EQ(LinesOf(messages).size(), 1u) << messages;
    }
}

TEST(SampleProgram, BuildWritesTheFilesOfTheDebugger) {
    const TSampleProgram program("RunningLight", "Corvo01");
    auto read = [&](const std::string &name) { return ReadWholeFile(program.DebugFile(name)).value_or(""); };
    EXPECT_TRUE(read(".dlst").starts_with("--------------- ROM Code ---------------\n"
                                          "000000: 3B01  MOVLW   $1\n"
                                          "000001: 00A0  MOVWF   $20\n"
                                          "000002: 0220  MOVFW   $20\n"));
    EXPECT_TRUE(read(".scd").starts_with("main 0000 " + program.Folder() + "/main.asm\nASM FILE 1 {\n" +
                                         program.Folder() + "/main.asm\n0 0000000E 0000 0000\n"));
    EXPECT_TRUE(read(".scd").ends_with("}\n"));
    EXPECT_NE(read("main.lst").find("000001 01  0080  |         movwf   lamp\n"), std::string::npos);
    EXPECT_NE(read(".lls").find("\n0001 00A0 - |         movwf   lamp\n"), std::string::npos);
    EXPECT_NE(read("main.equ").find("    1 PAD                      0005h      0      0 FP0   \n"),
              std::string::npos);
    EXPECT_NE(read("main.ram").find("    1 lamp                     0020h FP0       \n"), std::string::npos);
}
