#include "sample/toolchain/picc/Picc.h"
#include "sample/toolchain/picc/Unit.h"
#include "symbridge/HiTech2Zent.h"
#include "tests/sample/CMachine.h"
#include "tests/sample/CPrograms.h"
#include "tests/sample/CVariables.h"
#include "tests/tools/TemporaryFolder.h"
#include "tools/common/Disassembly.h"
#include "tools/common/Files.h"
#include "tools/common/HexRecord.h"
#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <random>

namespace {

const std::string Program = PROGRAM_FOLDER "/";

// A program that the external compiler builds with the IDE's command file. It runs on a simulated chip that
// only receives the HEX file.
class TPiccProject {
public:
    // Copies the compiler, and replaces some of its files with the files for the chip. The IDE does the same
    // during a build.
    TPiccProject() {
        std::filesystem::create_directory(m_Debug);
        for (const char *folder : {"include", "lib", "dat"})
            std::filesystem::copy(Program + "PICC/" + folder, m_Compiler + "/" + folder,
                                  std::filesystem::copy_options::recursive);
        const std::pair<const char *, const char *> files[] = {{"pic_1HalvoICE.h", "include/pic.h"},
                                                               {"Velmor_Brant02.h", "include/pic16f883.h"},
                                                               {"Brant02.ini", "dat/picc.ini"}};
        for (const auto &[own, replaced] : files)
            std::filesystem::copy_file(Program + "Include/" + own, m_Compiler + "/" + replaced,
                                       std::filesystem::copy_options::overwrite_existing);
    }

    void Write(const std::string &name, std::string_view text) {
        EXPECT_TRUE(WriteWholeFile(m_Folder / name, text));
    }
    // Compiles files of the project folder and returns the error file without the path of this folder. The
    // output files are named after the first source file.
    std::string Compile(const std::vector<std::string> &files, bool isLibrary = false) {
        m_Stem = m_Debug + "/" + files[0].substr(0, files[0].rfind('.'));
        std::string lines;
        for (const std::string &file : files)
            lines += (m_Folder / file) + "\n";
        lines +=
            "--time\n-ID:\n-IC:\n-q\n--chip=16F883\n-P\n--opt=default\n--DOUBLE=24\n--outdir=" + m_Debug +
            (isLibrary ? "\n--output=lpp\n--NODEL\n" : "\n--asmlist\n") + "-e" + m_Stem +
            ".cerr\n--cr=" + m_Stem + ".crf\n-M" + m_Stem +
            ".map\n--errformat=\"%f(%l):(col=%c): Error (%n): %s\"\n" +
            "--warnformat=\"%f(%l):(col=%c): Warning (%n): %s\" \n-I" + m_Folder.Path + "\n-I" + Program +
            "Include\n";
        std::string commands;
        for (const std::string_view line : LinesOf(lines))
            commands.append(line) += " \\\n"; // the command continues on the next line
        Write("longcmdline1.cmd", commands);
        fenncc::RunPicc({"-D__RAMBANK_SIZE__=2", "@" + (m_Folder / "longcmdline1.cmd")}, m_Compiler);
        return Read(".cerr");
    }

    // Returns the content of an output file, without the path of the project folder.
    std::string Read(const std::string &extension) {
        std::string text = ReadWholeFile(m_Stem + extension).value_or("(no file)");
        for (auto at = text.find(m_Folder.Path); at != text.npos; at = text.find(m_Folder.Path))
            text.erase(at, m_Folder.Path.size() + 1);
        return text;
    }

    std::string Product(const std::string &name) const { return m_Debug + "/" + name; }

    // Converts the debug files with Symbridge and returns its error messages. The tables are written next to
    // the debug files.
    std::vector<std::string> Convert(const std::vector<std::string> &sources) {
        std::string commands;
        for (const std::string &source : sources)
            commands += "-src " + (m_Folder / source) + " \n";
        commands += "-f " + m_Stem + ".sdb\n-f " + m_Stem + ".sym\n-out_cfn " + m_Stem + ".cfn\n-lst " +
                    m_Stem + ".lst\n-lst_start " + m_Debug + "/startup.lst\n-out_scd " + m_Stem + ".scd\n";
        Write("cfnfiles.txt", commands);
        CHiTech2Zent converter;
        converter.Run(m_Folder / "cfnfiles.txt");
        return converter.m_Errors;
    }

    // Runs the program until the end of main. With isReadBack, each jump contains its complete address, as if
    // the HEX file had been converted to assembler. Otherwise the simulated chip finds the page in PCLATH.
    void Run(bool isReadBack = false, int interval = 0) {
        LoadHexFile(isReadBack);
        m_Machine.RunToEnd(interval);
    }

    std::string Bytes(const std::string &name, int count) {
        const std::string symbols = "\n" + Read(".sym");
        const auto at = symbols.find("\n_" + name + " ");
        if (at == symbols.npos) return "no " + name;
        const unsigned address = std::stoul(symbols.substr(at + name.size() + 3), nullptr, 16);
        return m_Machine.Bytes(address, count);
    }

    void ExpectVariables() {
        std::string listing;
        for (const auto &[address, word] : HexWords())
            listing += Format("%06X: %04X  dt\n", static_cast<unsigned>(address), word);
        Write("main.dlst", listing);
        ExpectCVariables(m_Machine, m_Stem + ".cfn", m_Folder / "main.dlst", "*home[0]");
    }

    std::map<int, std::uint16_t> HexWords() {
        std::map<int, std::uint16_t> words;
        const std::string text = Read(".hex");
        for (const std::string_view line : LinesOf(text)) {
            THexRecord record;
            EXPECT_EQ(ReadHexRecord(line, record), THexError::None) << line;
            for (std::size_t i = 0; i + 1 < record.Data.size(); i += 2)
                words[(record.Address + int(i)) / 2] =
                    std::uint16_t(record.Data[i + 1] << 8 | record.Data[i]);
        }
        return words;
    }

private:
    void LoadHexFile(bool isReadBack) {
        const auto table = ReadCoeFile(Program + "Library/CHIPLIB/Corvo09.COE");
        ASSERT_TRUE(table);
        int page = 0;
        std::string before;
        for (const auto &[address, word] : HexWords()) {
            const TCoeEntry *entry = FindInstruction(*table, word);
            ASSERT_TRUE(entry) << address;
            TOperands operands = OperandsOf(*entry, word, false);
            std::string name = entry->mnemonic;
            const bool isJump = name == "CALL" || name == "GOTO",
                       isBehindBit = before == "BCF" || before == "BSF";
            if (operands.first == TCore::PCLATH && operands.second == 3)
                page = name != "BCF";
            else if (name.starts_with("BTFS") || name.ends_with("FSZ") || (isJump && !isBehindBit))
                page = address / 0x800;
            before = name;
            if (isReadBack && isJump) {
                name = "L" + name; // this jump contains a complete address
                operands.first += 0x800 * page;
            }
            m_Machine.Core.SetInstruction(address, *FindInstruction(name), operands.first, operands.second,
                                          word);
        }
    }

    TemporaryFolder m_Folder;
    const std::string m_Debug = m_Folder / "DEBUGFILE", m_Compiler = m_Folder / "";
    std::string m_Stem;
    TCMachine m_Machine{true};
};

bool IsClean(const std::string &messages) { return messages.starts_with("Memory Summary:\n"); }

} // namespace

TEST(Picc, ProgramsComputeTheRightResults) {
    std::vector<TCProgram> programs(std::begin(CPrograms), std::end(CPrograms));
    programs.push_back(BankedProgram);
    for (const TCProgram &program : programs) {
        TPiccProject project;
        project.Write("main.c", program.source);
        const std::string messages = project.Compile({"main.c"});
        EXPECT_TRUE(IsClean(messages)) << program.construct << "\n" << messages;
        EXPECT_EQ(project.Convert({"main.c"}), std::vector<std::string>()) << program.construct;
        for (const bool isReadBack : {false, true}) {
            project.Run(isReadBack);
            EXPECT_EQ(project.Bytes("out", int(std::string(program.out).size()) / 2), program.out)
                << program.construct;
        }
    }
}

// These statements are part of the tested program. They are also compiled into this test, to calculate the
// expected results.
#define STEPS                                                                                                \
    value += 0x1357;                                                                                         \
    if (value & 0x0100) {                                                                                    \
        flag = 1;                                                                                            \
        value ^= 0x0F0F;                                                                                     \
    } else {                                                                                                 \
        flag = 0;                                                                                            \
        value -= other;                                                                                      \
    }                                                                                                        \
    while (flag) {                                                                                           \
        value += 3;                                                                                          \
        flag = 0;                                                                                            \
    }                                                                                                        \
    switch (value & 7) {                                                                                     \
    case 3:                                                                                                  \
        other += value;                                                                                      \
        break;                                                                                               \
    case 5:                                                                                                  \
        value >>= 1;                                                                                         \
        break;                                                                                               \
    default:                                                                                                 \
        other ^= 0x55AA;                                                                                     \
    }

TEST(Picc, ProgramsMayFillBothPages) {
#define TEXT_OF(text) #text
#define TEXT(macro) TEXT_OF(macro)
    constexpr int functions = 16, repeats = 2;
    std::uint16_t value = 1, other = 2, calls = 0;
    bool flag = false;
    std::string source = R"(#include <htc.h>
void ISR_SaveData(void);
void ISR_RestoreData(void);
unsigned int value = 1, other = 2, calls, product;
unsigned char ticks, seen;
bit flag;
void interrupt tick(void) { ISR_SaveData(); ticks++; seen = "abc"[ticks & 1]; ISR_RestoreData(); }
unsigned int count(unsigned int more) { return calls + more; }
)";
    std::string main = "void main(void) {\n";
    for (int i = 0; i < functions; ++i) {
        source += Format("void f%d(void) { for (;;) { flag = 0; break; }\n", i);
        for (int j = 0; j < repeats; ++j)
            source += TEXT(STEPS) "\n";
        source += "if (PB3) flag = 1;\ncalls = count(3); }\n";
        main += Format("f%d();\n", i);
    }
    for (int i = 0; i < functions; ++i, calls += 3)
        for (int j = 0; j < repeats; ++j) {
            STEPS
        }
    TPiccProject project;
    project.Write("main.c", source + main + "product = value * other; }\n");
    const std::string messages = project.Compile({"main.c"});
    ASSERT_TRUE(IsClean(messages)) << messages;
    ASSERT_GT(std::stoi(messages.substr(messages.find("space") + 5)), 0x900)
        << "the program must be larger than one page";
    EXPECT_EQ(project.Convert({"main.c"}), std::vector<std::string>());

    const auto bytes = [](int number) { return Format("%02X%02X", number & 0xFF, number >> 8 & 0xFF); };
    for (const bool isReadBack : {false, true})
        for (const int interval : {0, 1, 7}) {
            project.Run(isReadBack, interval);
            EXPECT_EQ(project.Bytes("value", 2), bytes(value));
            EXPECT_EQ(project.Bytes("other", 2), bytes(other));
            EXPECT_EQ(project.Bytes("calls", 2), bytes(calls));
            EXPECT_EQ(project.Bytes("product", 2), bytes(value * other));
            EXPECT_EQ(project.Bytes("seen", 1) == "00", interval == 0);
        }
}

TEST(Picc, InterruptsDoNotChangeTheProgramsResults) {
    TPiccProject project;
    project.Write("main.c", InterruptProgram("<htc.h>", 0));
    const std::string messages = project.Compile({"main.c"});
    EXPECT_TRUE(IsClean(messages)) << messages;
    for (const int interval : {0, 1, 3, 7}) {
        project.Run(false, interval);
        EXPECT_EQ(project.Bytes("out", 2), "5A0F") << interval;
        EXPECT_NE(project.Bytes("ticks", 1) == "00", interval > 0);
    }
}

TEST(Picc, ReportsErrorsInTheRequestedFormat) {
    const std::string unused = "int unused(int a) { return a; }\n";
    const struct {
        std::string main, other, messages;
    } cases[] = {
        {"void main(void)\n{\n    b = 1;\n}\n", unused,
         "main.c(3):(col=5): Error (1): \"b\" is not defined\n"},
        {"char c;\nvoid main(void) { c = 300; d(); }\n", "int x = ;\n",
         "main.c(2):(col=23): Warning (1): conversion changes the value from 300 to 44\n"
         "main.c(2):(col=28): Error (1): \"d\" is not declared\n"
         "other.c(1):(col=9): Error (1): expected expression before \";\"\n"},
        {"void none(int a, int b);\nvoid main(void) {\n none(1, 2); }\n", unused,
         "main.c(3):(col=2): Error (1): \"none\" is not defined\n"},
        {unused, "int x;\n", "main.c(1):(col=0): Error (1): \"main\" is not defined\n"},
        {"int x;\nvoid main(void) {}\n", "int x;\n",
         "other.c(1):(col=5): Error (1): \"x\" is already defined in another source file\n"},
        {"long a[30];\nvoid main(void) {}\n", unused,
         "main.c(1):(col=0): Error (1): no space in RAM for 120 bytes of \"a\"\n"},
        {"const char a[4096] = {1};\nvoid main(void) {}\n", unused,
         "main.c(1):(col=0): Error (1): no space in ROM for 4096 words\n"},
    };
    for (const auto &c : cases) {
        TPiccProject project;
        project.Write("main.c", c.main);
        project.Write("other.c", c.other);
        EXPECT_EQ(project.Compile({"main.c", "other.c"}), c.messages);
        EXPECT_EQ(project.Read(".hex"), "(no file)");
    }
}

TEST(Picc, WarnsOfCallProblemsAcrossSources) {
    const std::string interrupt =
        "#include <htc.h>\nvoid ISR_SaveData(void);\nvoid ISR_RestoreData(void);\nint f(int n), a;\n"
        "void interrupt tick(void) { ISR_SaveData(); a = f(1); ISR_RestoreData(); }\n";
    TPiccProject project;
    project.Write("f.c", "int f(int n) { return n; }\n");
    project.Write("main.c", interrupt + "void main(void) { a = f(2); GIE = 1; TM0IE = 1; a++; }\n");
    EXPECT_TRUE(IsClean(project.Compile({"main.c", "f.c"})));
    project.Write("main.c", interrupt + "void main(void) { GIE = 1; TM0IE = 1; a = f(2); }\n");
    const std::string messages = project.Compile({"main.c", "f.c"});
    EXPECT_TRUE(messages.starts_with("main.c(5):(col=45): Warning (1): \"f\" in interrupt \"tick\" may "
                                     "overwrite variables of \"f\" in the main program\n"))
        << messages;
}

TEST(Picc, TheDebuggerFindsLinesAndVariables) {
    TPiccProject project;
    project.Write("main.c", R"(#include <htc.h>
struct point { unsigned char x : 3, y : 5; struct point *next; union { int w; char b[2]; } u; } points[2];
const int steps[2] = {1, 2};
const char *name = "ab";
const char *const names[2] = {"one", "two"};
const char *changing[2];
bit flag;
unsigned long grid[2][3];
int half(int value)
{
    static unsigned char calls;
    calls++;
    return value / 2; // in file main.c
}
void main(void)
{
    unsigned char i = half(6);
    PB3 = i;
    PBD = 1;
    while (1) ;
}
)");
    const std::string messages = project.Compile({"main.c"});
    ASSERT_TRUE(IsClean(messages)) << messages;
    ASSERT_EQ(project.Convert({"main.c"}), std::vector<std::string>());
    EXPECT_EQ(project.Read(".cfn"), "*GLOBAL_FILE:main.c\n"
                                    "points struct[2] 8 20 0 {\n"
                                    "\tx BYTE 1 0:0~2\n"
                                    "\ty BYTE 1 0:3~7\n"
                                    "\tnext struct* 1 1\n"
                                    "\tu union 2 2 1 {\n"
                                    "\t\tw int 2 0\n"
                                    "\t\tb char[2] 2 0\n"
                                    "\t\t}\n"
                                    "\t}\n"
                                    "PB3 bit 1 @6.3:FPLANE\n"
                                    "PBD BYTE 1 @6:FPLANE\n"
                                    "changing UINT[2] 4 @42:FPLANE\n"
                                    "flag bit 1 @46.0:FPLANE\n"
                                    "grid unsigned long[2][3] 24 @47:FPLANE\n"
                                    "name const char* 2 @40:FPLANE\n"
                                    "names const char[2]* 4 A4\n"
                                    "steps const int[2] 4 9D\n"
                                    "*AUTO_FILE:main.c\n"
                                    "@half 3 15 {\ncalls BYTE 1 47\nvalue int 2 48\n}\n"
                                    "@main 15 27 {\ni BYTE 1 4A\n}\n");
    EXPECT_TRUE(project.Read(".scd").ends_with("C FILE 1 {\nmain.c\n"
                                               "0 0000000C 0003 0003\n"
                                               "0 0000000D 0004 0014\n"
                                               "0 00000011 0015 001A\n"
                                               "0 00000012 001B 0022\n"
                                               "0 00000013 0023 0024\n"
                                               "0 00000014 0025 0025\n"
                                               "0 00000015 0026 0026\n}\n"))
        << project.Read(".scd");
}

TEST(Picc, TheDebuggerFollowsPointersAndConstants) {
    TPiccProject project;
    project.Write("main.c", CVariablesSource);
    const std::string messages = project.Compile({"main.c"});
    ASSERT_TRUE(IsClean(messages)) << messages;
    ASSERT_EQ(project.Convert({"main.c"}), std::vector<std::string>());
    project.Run();
    project.ExpectVariables();
}

// The debugger's table cannot distinguish variables with the same name in several blocks, or constants with
// the same name in several functions.
TEST(Picc, AmbiguousLocalNamesHaveNoAddress) {
    TPiccProject project;
    project.Write("main.c", R"(char i = 1, out;
void first(void) { const char text[] = "ab", own[] = "c"; out = text[i] + own[0]; }
void main(void) { const char text[] = "xyz"; first(); { char i = 2; out = text[i]; } }
)");
    ASSERT_TRUE(IsClean(project.Compile({"main.c"})));
    ASSERT_EQ(project.Convert({"main.c"}), std::vector<std::string>());
    const std::string table = project.Read(".cfn");
    for (const char *line :
         {"\ni char 1 @32:FPLANE\n", "\nown const char[2] 2 ", "{\ntext char[3] 3 FFFFFFFF\n}\n",
          "{\ni char 1 FFFFFFFF\ntext char[4] 4 FFFFFFFF\n}\n"})
        EXPECT_TRUE(Contains(table, line)) << line << table;
}

// Programs that read the HEX file use the map to find gaps. So the map must contain an empty cell before
// every word that does not follow another word.
TEST(Picc, TheCellMapShowsEveryGap) {
    TPiccProject project;
    project.Write("main.c", "const char a[3] @0x400 = {1, 2, 3};\nconst int b @0xFFE = 4;\n"
                            "const char c @0x441 = 5;\nvoid main(void) {}\n");
    const std::string messages = project.Compile({"main.c"});
    ASSERT_TRUE(IsClean(messages)) << messages;
    std::map<int, std::string> cells;
    const std::string map = project.Read(".hxl");
    for (const std::string_view line : LinesOf(map)) {
        ASSERT_EQ(line.size(), 74u);
        ASSERT_EQ(line.substr(8, 2), ": ");
        for (int i = 0; i < 32; ++i)
            cells[int(*ReadDigits(line.substr(0, 8), 16)) / 2 + i] = line.substr(10 + 2 * i, 2);
    }
    const auto words = project.HexWords();
    for (const auto &[address, word] : words)
        EXPECT_TRUE(address == 0 || words.contains(address - 1) || cells[address - 1] == "--") << address;
    for (const auto &[address, cell] : cells)
        EXPECT_EQ(cell[1] != '-', words.contains(address)) << address;
    for (const int address : {0x400, 0x402, 0x441, 0xFFE, 0xFFF})
        EXPECT_TRUE(words.contains(address)) << address;
}

// Returns the files in a library in the same way as programs that read it: they search for paths and for
// names after "^" in the whole file.
static std::vector<std::string> MembersOf(const std::string &library) {
    std::vector<std::string> members;
    for (std::size_t at = 0; at + 3 < library.size(); ++at) {
        const std::string text(library.c_str() + at);
        if (text.starts_with("/") || text.find(":\\") == 1) members.push_back(text);
        if (text.starts_with('^') && Contains(text, ".p1")) members.push_back(text.substr(1));
    }
    return members;
}

TEST(Picc, ProgramsContainOnlyTheLibraryFilesTheyNeed) {
    TPiccProject project;
    project.Write("twice.c", "#include <htc.h>\nint add(int a, int b);\nstatic int calls;\n"
                             "int twice(int n) { calls++; return add(n, n); } // ^x.p1 /a.p1\n"
                             "const char *path = \"^x.p1 /a.p1 C:\\\\\";\n");
    project.Write("add.c", "int add(int a, int b) { return a + b; }\n");
    project.Write("other.c", "long large[20];\nvoid other(void) { large[0] = 1; }\n");
    EXPECT_EQ(project.Compile({"twice.c", "add.c", "other.c"}, true), "");
    const std::string library = ReadWholeFile(project.Product("twice.lpp")).value_or("");
    using TNames = std::vector<std::string>;
    EXPECT_EQ(MembersOf(library), TNames({"twice.p1", "add.p1", "other.p1"}));

    // The librarian creates the same library from the compiled files.
    const std::string made = project.Product("made.lpp");
    const TNames files = {project.Product("twice.p1"), project.Product("other.p1"),
                          project.Product("add.p1")};
    EXPECT_EQ(MaintainLibrary("r", made, files, fenncc::LibrKind), 0);
    EXPECT_EQ(MaintainLibrary("d", made, {"other.p1"}, fenncc::LibrKind), 0);
    EXPECT_EQ(MembersOf(ReadWholeFile(made).value_or("")), TNames({"twice.p1", "add.p1"}));
    EXPECT_NE(MaintainLibrary("r", made, {project.Product("twice.lpp")}, fenncc::LibrKind), 0);

    project.Write("main.c", "int twice(int n);\nint out, calls = 7, much[20];\n"
                            "void main(void) { out = twice(21); }\n");
    for (const std::string &input : {std::string("DEBUGFILE/twice.lpp"), std::string("DEBUGFILE/made.lpp")}) {
        const std::string messages = project.Compile({"main.c", input});
        EXPECT_TRUE(IsClean(messages)) << messages;
        project.Run();
        EXPECT_EQ(project.Bytes("out", 4), "2A000700");
        // The debug information must not contain functions of the library, because a source file of the
        // library may have the same name as a source file of the program.
        EXPECT_FALSE(Contains(ReadWholeFile(project.Product("main.sdb")).value_or("_twice"), "_twice"));
    }
}

TEST(Picc, AProgramReplacesFunctionsOfALibraryButSharesItsVariables) {
    TPiccProject project;
    project.Write("part.c", "int step(void) { return 1; }\nint calls;\n"
                            "int next(void) { calls++; return 5 + step(); }\n");
    project.Compile({"part.c"}, true);
    const std::string main = "int out[2];\nint next(void);\nint step(void) { return 20; }\n"
                             "void main(void) { out[0] = next(); out[1] = step(); }\n";
    project.Write("main.c", main);
    const std::string messages = project.Compile({"main.c", "DEBUGFILE/part.lpp"});
    EXPECT_TRUE(IsClean(messages)) << messages;
    project.Run();
    EXPECT_EQ(project.Bytes("out", 4), "06001400");
    project.Write("main.c", main + "int calls;\n");
    EXPECT_TRUE(
        Contains(project.Compile({"main.c", "DEBUGFILE/part.lpp"}), "\"calls\" is already defined in"));
}

// Links libraries with random changes. The results do not matter, but the tools must not crash or hang.
TEST(Picc, SurvivesDamagedInput) {
    TPiccProject project;
    project.Write("main.c", BankedProgram.source);
    project.Compile({"main.c"}, true);
    std::mt19937 random(1);
    const std::string good = ReadWholeFile(project.Product("main.lpp")).value_or("");
    ASSERT_GT(good.size(), 1000u);
    project.Write("start.c", "void main(void);\n");
    for (int i = 0; i < 100; ++i) {
        std::string text = good;
        for (int change = 0; change < 3; ++change)
            text[random() % text.size()] = static_cast<char>(random() % 4 ? '0' + random() % 10 : random());
        project.Write("damaged.lpp", text);
        project.Compile({"start.c", "damaged.lpp"});
    }
}
