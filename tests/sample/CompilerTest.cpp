#include "sample/toolchain/c/Compiler.h"
#include "ide/debugger/LSTObject.h"
#include "ide/variables/Variable.h"
#include "platform/NodeTree.h"
#include "sample/toolchain/Assembler.h"
#include "sample/toolchain/Librarian.h"
#include "sample/toolchain/Linker.h"
#include "tests/ide/DebugSession.h"
#include "tests/sample/CMachine.h"
#include "tests/sample/CPrograms.h"
#include "tests/sample/CVariables.h"
#include "tests/tools/TemporaryFolder.h"
#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

#include <gtest/gtest.h>

#include <random>

namespace {

const std::string Program = PROGRAM_FOLDER "/", Tools = Program + "Library/CHIPLIB/";

// The file name and text of each source file. Files without ".asm" in their name are in C.
using TSources = std::vector<std::pair<std::string, std::string>>;

// A C project that is built with the response files of the IDE and run on the simulator's core.
class TCProject {
public:
    // isPicc: whether a project for a chip with four RAM banks has the compiler setting "PICC" or "C".
    explicit TCProject(const std::string &chip = "Corvo01", bool isPicc = true)
        : m_Chip(chip), m_IsPicc(isPicc) {
        std::filesystem::create_directory(m_Debug);
    }

    // Returns the messages of all tools, without the path of the project folder.
    std::string Build(const TSources &sources) {
        std::string objects;
        for (const auto &[source, text] : sources) {
            const bool isC = !source.ends_with(".asm");
            const std::string name = WithExtension(source, {}), stem = m_Debug + name,
                              path = m_Folder / (isC ? source + ".c" : source);
            std::filesystem::create_directories(FolderOf(path));
            std::filesystem::create_directories(FolderOf(stem));
            EXPECT_TRUE(WriteWholeFile(path, text));
            if (isC)
                Run(Compile, path + "\r\n--save-stkptr 0\r\n--project-dir " + m_Folder.Path + "\r\n-e " +
                                 stem + ".CERR\r\n" +
                                 (m_IsBanked && m_IsPicc ? "-c " + m_Chip + "\r\n-b 4" : "--cpu " + m_Chip) +
                                 "\r\n--signed-chars\r\n-g\r\n-d\r\n-T\r\n-Oi \r\n"
                                 "-D __RAMBANK_SIZE__=2\r\n-I " +
                                 m_Folder.Path + ";" + Program + "Include\r\n");
            if (const std::string messages = isC ? Read(name + ".CERR") : ""; Contains(messages, "Error"))
                return messages;
            Run(Assemble, "--project-dir " + m_Folder.Path + "\r\n" + (isC ? name + ".s" : path) +
                              "\r\n-l\r\n-D __RAMBANK_SIZE__=2\r\n--cpu " + m_Chip +
                              "\r\n--defineoldstyle\r\n-e " + stem + ".AERR\r\n--romsize 4096\r\n-I " +
                              m_Folder.Path + "\r\n-I " + Program + "Include\r\n\r\n-I " + Tools +
                              "\r\n\r\n");
            if (std::string messages = Read(name + ".AERR"); !messages.empty()) return messages;
            objects += name + ".o\r\n";
        }
        Run(Link, "--project-dir " + m_Folder.Path + "\r\n-C " + Tools + m_Chip + "_FalxXX.CFG\r\n--cpu " +
                      m_Chip + "\r\n--nullcode 3FFF\r\n-v\r\n" + objects + m_Library + "-o " + m_Debug +
                      "p.cds\r\n" + Tools + "runtimeCorvo_" + m_Chip + ".lib\r\n");
        std::string messages = Read("p.LERR");
        if (messages.starts_with("LINK: Assignment the start address "))
            messages = Read(sources[0].first + ".CERR") + messages.substr(messages.find('\n') + 1);
        return messages;
    }

    // Builds a library, which is linked to all programs that are built afterwards.
    void MakeLibrary(const TSources &sources) {
        Build(sources);
        const std::string library = m_Folder / "own.lib";
        for (const auto &[name, text] : sources)
            EXPECT_EQ(MaintainLibrary("a", library, {m_Debug + name + ".o"}), 0);
        m_Library = library + "\r\n";
    }

    void Write(const std::string &name, std::string_view text) {
        EXPECT_TRUE(WriteWholeFile(m_Folder / name, text));
    }

    void RunToEnd(int interval = 0) {
        TLSTObject listing;
        listing.LoadFromFile(QString::fromStdString(m_Debug + "p.dlst"));
        for (std::uint32_t i = 0; i < listing.GetCount(); ++i) {
            const LST record = listing.GetRecord(i);
            const TInstructionKind *kind = FindInstruction(record.strOPCodeName.toStdString());
            if (kind)
                m_Machine.Core.SetInstruction(i, *kind, record.uiSubCode, record.uiParameter,
                                              record.uiOPCode);
        }
        m_Machine.RunToEnd(interval);
    }

    // Call this after RunToEnd(). Runs the program again, and returns true if it reaches the line of main.c.
    bool Reaches(int line) {
        TSCDObject lines;
        lines.LoadFromFile(QString::fromStdString(m_Debug + "p.scd"));
        std::vector<std::uint8_t> stops(TCore::ProgramSize);
        for (const SCD &record : lines.Records())
            if (record.uiLine == line)
                std::fill(&stops[record.uiFirstAddress], &stops[record.uiLastAddress] + 1, 1);
        int steps = 10'000;
        m_Machine.Core.PC = 0;
        return m_Machine.Core.Execute(steps, stops, true);
    }

    std::string Bytes(const std::string &name, int count) {
        return m_Machine.Bytes(Label("_" + name), count);
    }

    unsigned Label(const std::string &name) {
        const std::string labels = Read("p.LBL");
        const auto at = labels.find(" " + name + "\n");
        return at == labels.npos ? 0 : std::stoul(labels.substr(at - 4, 4), nullptr, 16);
    }

    void ExpectVariables() { ExpectCVariables(m_Machine, m_Debug + "p.cfn", m_Debug + "p.dlst", "*home"); }

    // Returns the content of a file that the build has written, without the path of the project folder.
    std::string Read(const std::string &name) {
        std::string text = ReadWholeFile(m_Debug + name).value_or("(no file)");
        for (auto at = text.find(m_Folder.Path); at != text.npos; at = text.find(m_Folder.Path))
            text.erase(at, m_Folder.Path.size() + 1);
        return text;
    }

private:
    void Run(int (*tool)(const TToolArguments &), const std::string &responseFile) {
        TToolArguments options = ReadResponseFile(responseFile);
        options.toolFolder = Tools;
        tool(options);
    }
    TemporaryFolder m_Folder;
    const std::string m_Chip;
    const bool m_IsPicc, m_IsBanked = m_Chip.starts_with("Brant");
    const std::string m_Debug = m_Folder / "DEBUGFILE/";
    std::string m_Library;
    TCMachine m_Machine{m_IsBanked};
};

} // namespace

TEST(Compiler, ProgramsComputeTheRightResults) {
    const auto expectBytes = [](const std::string &chip, const TCProgram &program, bool isPicc = true) {
        TCProject project(chip, isPicc);
        EXPECT_EQ(project.Build({{"main", program.source}}), "") << program.construct;
        project.RunToEnd();
        EXPECT_EQ(project.Bytes("out", int(std::string(program.out).size()) / 2), program.out)
            << program.construct << " on " << chip;
    };
    for (const TCProgram &program : CPrograms)
        for (const char *chip : {"Corvo01", "Brant02"})
            expectBytes(chip, program);
    for (const bool isPicc : {true, false})
        expectBytes("Brant02", BankedProgram, isPicc);
    expectBytes("Corvo01", {"bits and registers", R"(
            #include "Velmor_Corvo01.h"
            unsigned char out[8];
            bit flag, other = 1;
            void main(void) {
                PBD = 0x81;
                PB3 = 1;
                PB0 = 0;
                flag = PB7;
                out[0] = PBD;
                out[1] = flag;
                if (flag && !PB0) out[2] = 7;
                other = !other;
                out[3] = other;
                PAE = 0x0F;             // of the R-plane
                PWMOE = 1;
                PWMCLR = 1;
                out[4] = PAE + PWMCTL;
                BUZPRD = 0x55;          // of the second bank
                BUZCTL = 0x40;
                BUZON = 1;
                out[5] = BUZPRD;
                out[6] = BUZCTL;
                TM1 = 0x1234;
                out[7] = TM1 >> 8;
            })",
                            "8801070090554112"});
}

TEST(Compiler, ReportsErrorsWithFileAndLine) {
    struct {
        const char *source, *messages;
    } cases[] = {
        {"int a;\nvoid main(void)\n{\n    a = 1\n    a = 2;\n}\n",
         "main.c(4): Error: expected \";\" before \"a\"\n"},
        {"int a\ntypedef char byte;\nbyte b;\nvoid main(void) { b = 1; }\n",
         "main.c(1): Error: expected \";\" before \"typedef\"\n"},
        {"enum { red, green }\nlong total;\nvoid main(void) { total = 70000; }\n",
         "main.c(1): Error: expected \";\" before \"long\"\n"},
        {"void main(void) { b = 1; }\nint f(void) { return 1 +; }\nint g(int x) { return x; }\n",
         "main.c(1): Error: \"b\" is not defined\nmain.c(2): Error: expected expression before \";\"\n"},
        {"int f(int n) {\n return n ? f(n - 1) : 0; }\n",
         "main.c(1): Error: recursive calls of \"f\" are not supported\n"},
        {"void interrupt a(void) {}\nvoid interrupt b(void)@0x06 {}\nvoid interrupt c(void)@0x0C {}\n",
         "main.c(1): Error: \"a\" needs an interrupt address: 0x04, 0x08, 0x0C, 0x10, 0x14, 0x18, "
         "0x1C\n"
         "main.c(2): Error: \"b\" needs an interrupt address: 0x04, 0x08, 0x0C, 0x10, 0x14, 0x18, "
         "0x1C\n"},
        {"const int k = 1;\nstruct { const int i; const struct { int n; } t; } s;\n"
         "void main(void) {\n k = 2;\n s.i = 3;\n s.t.n = 4; }\n",
         "main.c(4): Error: cannot assign to a constant\nmain.c(5): Error: cannot assign to a constant\n"
         "main.c(6): Error: cannot assign to a constant\n"},
        {"void main(void) { char *p = \"text\"; }\n",
         "main.c(1): Error: pointer to ROM must be declared with \"const\"\n"},
        {"char buffer[3];\nconst char *text;\nvoid main(void) { text = (const char *)buffer; }\n",
         "main.c(3): Error: pointer to RAM must be declared without \"const\"\n"},
        {"char high[4] @0x120, i;\nvoid main(void) {\n high[2] = 1;\n high[i] = 2;\n"
         " *(char *)0x10C = 3;\n i = *&high[1];\n { char *p = &high[1]; }\n}\n",
         "main.c(4): Error: address 0x123 is out of range for a pointer (maximum 0xFF)\n"
         "main.c(5): Error: address 0x10C is out of range for a pointer (maximum 0xFF)\n"
         "main.c(7): Error: address 0x123 is out of range for a pointer (maximum 0xFF)\n"},
        {"int add(int a, int b);\nvoid main(void) { add(1); }\n",
         "main.c(2): Error: wrong number of arguments for \"add\"; expected 2\n"},
        {"int a;\nchar a;\n", "main.c(2): Error: \"a\" is already declared with another type\n"},
        {"int a @0x50, b, c @0x54;\nextern int c @0x54;\nint a @0x52;\nint b @0x56;\n",
         "main.c(3): Error: \"a\" is already declared without this address\n"
         "main.c(4): Error: \"b\" is already declared without this address\n"},
        {"int a = 1;\nint a = 2;\n", "main.c(2): Error: \"a\" is already defined\n"},
        {"enum { OFF, ON };\nenum { SLOW, ON };\n", "main.c(2): Error: \"ON\" is already defined\n"},
        {"int f(int n) {\n int n;\n return n; }\n", "main.c(2): Error: \"n\" is already defined\n"},
        {"void main(void) {\n return\n}\n", "main.c(2): Error: expected \";\" before \"}\"\n"},
        {"const char text[] = \"x\";\nvoid main(void) { char a = text; }\n",
         "main.c(2): Error: conversion from pointer to number needs a cast\n"},
        {"#include \"none.h\"\n", "main.c(1): Error: cannot find \"none.h\"\n"},
        {"#pragma once\n#include \"DEBUGFILE/../main.c\"\nint a = b;\n",
         "main.c(3): Error: \"b\" is not defined\n"},
        {"int a;\n/* and so on\n", "main.c(2): Error: unterminated comment\n"},
        {"\xEF\xBB\xBFint a;\r// a comment\rint b = c;\r", "main.c(3): Error: \"c\" is not defined\n"},
        {"union { int : 3; } u = {1};\n", "main.c(1): Error: too many initial values for \"u\"\n"},
        {"char a = 'ab';\n", "main.c(1): Error: expected one character between single quotes\n"},
        {"int a;\n#if 1\nint b;\n", "main.c(2): Error: \"#if\" without \"#endif\"\n"},
        {"struct { int a, b; } s[] = {\n{1 2},\n{3, 4},\n};\nint t[2][2] = {\n{1, 2}\n{3, 4},\n};\n"
         "int u[2][1] = {\n{1,\n{2},\n};\nint v = x;\n",
         "main.c(2): Error: expected \",\" before \"2\"\nmain.c(6): Error: expected \",\" before \"{\"\n"
         "main.c(10): Error: expected \"}\" before \"{\"\nmain.c(13): Error: \"x\" is not defined\n"},
        {"int a, b;\nvoid main(void) {\n a = 1.5;\n a = \"x\";\n case 1: a = 2;\n a = 3;\n else a = 1;\n"
         " for (i = 0; i < 3; i++) {\n  a = i;\n }\n if (c) a = 1;\n else a = 2;\n if (b) {\n  a = 3;\n"
         " else a = 4;\n a = main;\n}\n",
         "main.c(3): Error: floating-point numbers are not supported\n"
         "main.c(4): Error: type mismatch: 'a' is a number, \"a\" is a string\n"
         "main.c(5): Error: \"case\" is only allowed directly inside a \"switch\"\n"
         "main.c(7): Error: \"else\" without \"if\"\n"
         "main.c(8): Error: \"i\" is not defined\nmain.c(11): Error: \"c\" is not defined\n"
         "main.c(14): Error: expected \"}\" before \"else\"\n"
         "main.c(16): Error: expected \"(\" after \"main\"\n"},
        {"#define SIZE 4;\nbite a;\nint b[SIZE];\nint f(int n)\n    return n;\n}\nvoid g(void) {\n"
         " while (a) {\n  b[0] = a;\n}\nvoid main(void) {\n g();\n}\n}\n",
         "main.c(2): Error: \"bite\" is not defined\n"
         "main.c(3): Error: expected \"]\" before \";\" in macro \"SIZE\"\n"
         "main.c(4): Error: expected \"{\" before \"return\"\n"
         "main.c(10): Error: expected \"}\" before function \"main\"\n"
         "main.c(14): Error: \"}\" outside of a function\n"},
        {"struct s { int a; } x;\nint y = 1;\nvoid main(void) { x.b = 1; y->a = 2; }\n",
         "main.c(3): Error: structure has no member \"b\"\nmain.c(3): Error: expression is not a pointer\n"},
        {"unsigned char a;\nvoid main(void) { a = 300; }\n",
         "main.c(2): Warning: conversion changes the value from 300 to 44\n"},
        {"struct { unsigned char a : 3, b : 5; } s = {7, 32};\nvoid main(void) {\n s.a = -1;\n s.a = 9; }\n",
         "main.c(1): Warning: conversion changes the value from 32 to 0\n"
         "main.c(4): Warning: conversion changes the value from 9 to 1\n"},
        {"FPLANE bit a @0x05.8;\nFPLANE char b @0x05.3;\nenum { port = 5 };\nFPLANE bit c @port.3;\n"
         "char d[2] @0x1FF;\nvoid main(void) {}\n",
         "main.c(1): Error: bit number is out of range\n"
         "main.c(2): Error: only variables of type \"bit\" can have a bit number\n"
         "main.c(4): Error: expected address before \"port\"\nmain.c(5): Error: address is out of range\n"},
        {"char high[17] @0x70, low[96] @0x20, log[96] @0xA0;\nvoid main(void) {}\n",
         "main.c(1): Warning: \"high\" crosses a RAM bank boundary\n"},
        {"void other(void);\nvoid main(void)\n{\n    other();\n}\n",
         "main.c(4): Error: \"other\" is not defined\n"},
        {"void delay(int a, int b);\nextern int x;\nvoid main(void) {\n delay(x, x); }\n",
         "main.c(4): Error: \"x\" is not defined\nmain.c(4): Error: \"delay\" is not defined\n"},
        {"char c;\nenum { three = 3 };\nvoid main(void) { switch (c) {\ndefault: case 3: c = 1; break;\n"
         "case three: c = 2; break;\ndefault: ; } }\n",
         "main.c(5): Error: \"case 3\" is already used in line 4\n"
         "main.c(6): Error: \"default\" is already used in line 4\n"},
        {"int a;\nvoid main(void) { a = 1\uFF1B }\n", "main.c(2): Error: expected \";\" before \"\uFF1B\"\n"},
        {"int a;\nvoid main(void) { a = 1\xA3\xBB }\n",
         "main.c(2): Error: expected \";\" before \"\xA3\xBB\"\n"},
        {"int a;\nvoid main(void) { a =\u3000 1; }\n",
         "main.c(2): Error: expected expression before a non-ASCII space\n"},
        {"include <x.h>\nvoid main(void) {}\n", "main.c(1): Error: expected \"#\" before \"include\"\n"},
        {"char a[6] = \"abcdef\", b[3] = \"abcdef\";\nconst char *c = 5;\n"
         "struct s { char d; struct s next; };\nvoid main(void) { a++; }\n",
         "main.c(1): Error: too many initial values for \"b\"\n"
         "main.c(2): Error: expected string instead of number\n"
         "main.c(3): Error: structure cannot contain itself; use a pointer\n"
         "main.c(4): Error: cannot assign to an array\n"},
        {"#include\n", "main.c(1): Error: expected file name after \"#include\"\n"},
        {"#error \u8BF7\u9009 a-b\n", "main.c(1): Error: \u8BF7\u9009 a-b\n"},
        {"long a[30];\nvoid main(void) {}\n", "LINK: Error: no space in RAM for 120 bytes of main.c\n"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(TCProject().Build({{"main", c.source}}), c.messages) << c.source;

    TCProject nested;
    for (int i = 1; i < 20; ++i)
        nested.Write(Format("%d.h", i), Format("#include \"%d.h\"\n", i + 1));
    EXPECT_EQ(nested.Build({{"main", "#include \"1.h\"\n"}}),
              "15.h(1): Error: too many nested \"#include\" files\n");
}

TEST(Compiler, SourcesShareNamesThatAreNotStatic) {
    TCProject project;
    EXPECT_EQ(project.Build({{"main", "extern int out[2];\nstatic int count = 3;\nint next(void);\n"
                                      "void main(void) { out[0] = next() + next(); out[1] = count; }\n"},
                             {"my other-file",
                              "int out[2];\nstatic int count = 4;\nint next(void) { return ++count; }\n"}}),
              "");
    project.RunToEnd();
    EXPECT_EQ(project.Bytes("out", 4), "0B000300");
    EXPECT_EQ(TCProject().Build({{"part", "int twice(int n) { return 2 * n; }\n"}}), "")
        << "a library needs no main";
}

TEST(Compiler, ConstantsOfHeadersCanHaveAnAddress) {
    TCProject project;
    project.Write("pump.h", "extern const int serial;\nint next(void);\n");
    const std::string pump = "#include \"pump.h\"\nint next(void) { return serial + 1; }\n"
                             "const int serial @0x0700 = 1207;\n",
                      main = "#include \"pump.h\"\nint out[2];\n"
                             "void main(void) { out[0] = serial; out[1] = next(); }\n";
    EXPECT_EQ(project.Build({{"main", main}, {"pump", pump}}), "");
    project.RunToEnd();
    EXPECT_EQ(project.Bytes("out", 4), "B704B804");
    EXPECT_EQ(project.Label("_serial"), 0x700);
}

TEST(Compiler, LargeTablesDoNotTakeTheWordsThatCallReaches) {
    TCProject project;
    EXPECT_EQ(project.Build({{"main", "const unsigned char first[1700] = {1, 2}, second[1700] = {3, 4};\n"
                                      "const unsigned char fixed @0x0700 = 5;\nunsigned char out[3];\n"
                                      "unsigned char next(unsigned char n);\n"
                                      "void main(void) { unsigned char i = 1; out[0] = next(first[i]);\n"
                                      "out[1] = next(second[i]); out[2] = next(fixed); }\n"},
                             {"other", "unsigned char next(unsigned char n) { return n + 1; }\n"}}),
              "");
    project.RunToEnd();
    EXPECT_EQ(project.Bytes("out", 3), "030506");
}

TEST(Compiler, LinkerReportsTheFreeRam) {
    const std::string main = "int out, table[3];\nvoid main(void) { out = out * 3 + table[out]; }\n";
    for (const std::string place : {"", "unsigned char mode @0x7F;\n"}) {
        TCProject project;
        EXPECT_EQ(project.Build({{"main", place + main}}), "");
        const std::string message = project.Read("p.LERR");
        const int remains =
            (place.empty() ? 0x80 : 0x7F) - std::stoi(message.substr(message.find("0x")), {}, 16);
        const auto with = [&](int bytes) {
            return project.Build({{"main", place + main + Format("char more[%d];\n", bytes)}});
        };
        EXPECT_EQ(with(remains), "") << message;
        EXPECT_TRUE(Contains(with(remains + 1), "no space in RAM for")) << message;
    }
    // All banks of Brant02 share the last 16 bytes.
    EXPECT_EQ(TCProject("Brant02").Build({{"main", "char log[96] @0xA0, all[81];\nvoid main(void) {}\n"}}),
              "LINK: Error: no space in RAM for 81 bytes of main.c\n");
}

TEST(Compiler, WarnsOfCallProblemsAcrossSources) {
    const std::string frame = "#include \"Velmor_Corvo07.h\"\nvoid ISR_SaveData(void);\n"
                              "void ISR_RestoreData(void);\nint f(int n), g(int n), a = 7, b = 3;\n",
                      tick = "void interrupt tick(void)@0x0C { ISR_SaveData(); TM0IF = 0;\n",
                      end = "\nISR_RestoreData(); }\n",
                      spoilt = ": Warning: interrupt \"tick\" does not preserve the registers; "
                               "call \"ISR_SaveData\" first and \"ISR_RestoreData\" last\n";
    const TSources others = {{"f", "int g(int n);\nint f(int n) { return g(n) + 1; }\n"},
                             {"g", "int g(int n) { return n % 3; }\n"}};
    const struct {
        std::string main, messages;
        TSources others;
    } cases[] = {
        {tick + end + "void main(void) { TM0IE = 1; b = f(a); }\n", "", others},
        {"int h(int n) { return f(n); }\n" + tick + end + "void main(void) {\nTM0IE = 1;\nb = h(a); }\n",
         "g.c(1): Warning: possible stack overflow: calls \"main > h > f > g > %\" and interrupt "
         "\"tick > ISR_SaveData\" need 7 levels; the chip has 6\n",
         others},
        {tick + "a = f(1);" + end + "void main(void) { TM0IE = 1; }\n", "", others},
        {tick + "a = f(1);" + end +
             "void main(void) { b = f(2) / a; TM0IE = 1; b++; TM0IE = 0; b = f(2); }\n",
         "", others},
        {tick + "a = g(1);" + end + "void main(void) { TM0IE = 1; b = a / b; }\n",
         "g.c(1): Warning: \"%\" in interrupt \"tick\" may overwrite variables of \"/\" in the main "
         "program\n",
         others},
        {"int twice(int n) { return 2 * n; }\nvoid count(void) { a++; }\n" + tick +
             "count();\na = twice(1);" + end + "void main(void) { count(); b = twice(b); }\n",
         "main.c(9): Warning: \"twice\" in interrupt \"tick\" may overwrite variables of \"twice\" in the "
         "main program\n",
         {}},
        {"void interrupt tick(void)@0x0C { TM0IF = 0; }\nvoid main(void) { TM0IE = 1; }\n", "", {}},
        {"void interrupt tick(void)@0x0C { TM0IF = 0; a++; }\nvoid main(void) { TM0IE = 1; }\n",
         "main.c(5)" + spoilt,
         {}},
        {"void interrupt tick(void)@0x0C { if (!TM0IF) return; ISR_SaveData(); a++; ISR_RestoreData(); }\n"
         "void main(void) { TM0IE = 1; }\n",
         "",
         {}},
        {"void interrupt tick(void)@0x0C { TM0IF = 0;\na++; ISR_SaveData(); b++; ISR_RestoreData(); }\n"
         "void main(void) { TM0IE = 1; }\n",
         "main.c(6)" + spoilt,
         {}},
        {tick + "b++;\nif (a) return;" + end + "void main(void) { TM0IE = 1; }\n", "main.c(7)" + spoilt, {}},
        {"int g(int n) { return n ? f(n - 1) : 0; }\nvoid main(void) { g(2); }\n",
         "f.c(2): Warning: recursive calls \"g > f > g\" may overwrite local variables\n",
         {others[0]}},
    };
    for (const auto &c : cases) {
        TSources sources = {{"main", frame + c.main}};
        sources.insert(sources.end(), c.others.begin(), c.others.end());
        EXPECT_EQ(TCProject("Corvo07").Build(sources), c.messages) << c.main;
    }
}

TEST(Compiler, ReportsCNamesWithSeveralDefinitions) {
    const std::string main = "void main(void) {}\n", header = "#include \"ticks.h\"\n";
    const struct {
        TSources sources;
        const char *messages;
    } cases[] = {
        {{{"main", header + main}, {"other", header}},
         "ticks.h(1): Error: \"ticks\" is defined in both main.c and other.c\n"},
        {{{"main", main + "int Go(void) { return 1; }\n"}, {"other", "int Go(void) { return 2; }\n"}},
         "other.c(1): Error: \"Go\" is already defined in main.c(2)\n"},
        {{{"main", "extern int count;\nint count;\n" + main}, {"other.asm", ".data\n_count: .ds 2\n"}},
         "other.asm(2): Error: \"count\" is already defined in main.c(2)\n"},
        {{{"main", "int out, f(void) { return 0x1234; }\nvoid main(void) { out = f(); }\n"},
          {"other.asm", ".data\nop1: .ds 1\nnext: .ds 1\n.code\nincf op1,F\n"}},
         "other.asm(2): Error: \"op1\" is reserved for the C compiler\n"},
        {{{"main", "static int n;\nstatic int f(void) { return n; }\n" + main},
          {"other", "static int n;\nstatic int f(void) { return n; }\n"},
          {"a.asm", "_loop: goto _loop\n"},
          {"b.asm", "_loop: goto _loop\n"}},
         ""},
        {{{"sub/main", "#include \"..\\ticks.h\"\nvoid main(void) { ticks = 1; }\n"}}, ""},
    };
    for (const auto &c : cases) {
        TCProject project;
        project.Write("ticks.h", "unsigned char ticks;\n");
        EXPECT_EQ(project.Build(c.sources), c.messages);
    }
}

TEST(Compiler, AProgramReplacesFunctionsOfALibraryButSharesItsVariables) {
    TCProject project;
    project.MakeLibrary({{"part", "int step(void) { return 1; }\nint calls;\n"
                                  "int next(void) { calls++; return 5 + step(); }\n"}});
    const std::string main = "int out[2];\nint next(void);\nint step(void) { return 20; }\n"
                             "void main(void) { out[0] = next(); out[1] = step(); }\n";
    EXPECT_EQ(project.Build({{"main", main}}), "");
    project.RunToEnd();
    EXPECT_EQ(project.Bytes("out", 4), "06001400");
    EXPECT_EQ(project.Build({{"main", main + "int calls;\n"}}),
              "part.c(2): Error: \"calls\" is already defined in main.c(5)\n");
}

TEST(Compiler, SourceFilesMayHaveTheSameNameAndMainMayBeInAssembler) {
    TCProject project;
    EXPECT_EQ(project.Build({{"a/pump", "int out = 3;\n"},
                             {"b/pump", "extern int out;\nint more = 4;\nvoid add(void) { out += more; }\n"},
                             {"start.asm", "_main: call _add\nstop: goto stop\n"}}),
              "");
    EXPECT_TRUE(Contains(project.Read("p.scd"), "start.asm\n0 00000001 0000 0000\n"))
        << "after a reset the debugger must show the first line of main";
    project.RunToEnd();
    EXPECT_EQ(project.Bytes("out", 2), "0700");
}

// Compiles source files with random changes. The results do not matter, but the compiler must not crash or
// hang.
TEST(Compiler, SurvivesDamagedSources) {
    const std::string folder = SOURCE_FOLDER "/sample/projects/";
    std::mt19937 random(1);
    for (const char *name : {"TrafficLight/main.c", "WeatherStation/main.c", "WeatherStation/readings.c"}) {
        const std::string source =
            *ReadWholeFile(folder + name) + *ReadWholeFile(folder + "WeatherStation/station.h");
        for (int i = 0; i < 60; ++i) {
            std::string text = source;
            for (int change = 0; change < 4; ++change) {
                const auto at = random() % text.size();
                if (random() % 4 == 0)
                    text[at] = static_cast<char>(random());
                else
                    text.replace(at, random() % 12, text.substr(random() % text.size(), random() % 40));
            }
            TCProject().Build({{"main", text}});
        }
    }
}

TEST(Compiler, InterruptsDoNotChangeTheProgramsResults) {
    const std::pair<const char *, const char *> chips[] = {{"Corvo07", "\"Velmor_Corvo07.h\""},
                                                           {"Brant02", "<htc.h>"}};
    for (const auto &[chip, header] : chips)
        for (const int routine : {0, 1}) {
            TCProject project(chip);
            EXPECT_EQ(project.Build({{"main", InterruptProgram(header, routine)}}), "");
            for (const int interval : {0, 1, 3, 7}) {
                project.RunToEnd(interval);
                EXPECT_EQ(project.Bytes("out", 2), "5A0F") << chip << " " << interval;
                EXPECT_NE(project.Bytes("ticks", 1) == "00", interval > 0);
            }
        }
}

TEST(Compiler, TheDebuggerFindsLinesAndVariables) {
    TCProject project;
    EXPECT_EQ(project.Build({{"main", R"(#include "Velmor_Corvo01.h"
struct point { unsigned char x : 3, y : 7; struct point *next; union { int w; char b[2]; } u; } points[2];
const int steps[2] = {1, 2};
const char *name = "ab";
bit flag;
static long total;
int half(int value)
{
    static unsigned char calls;
    calls++;
    return value / 2;
}
void main(void)
{
    unsigned char i = half(6);
    PBD = i;
    do {
        i++;
    } while (i < 9);
    while (1) ;
}
)"}}),
              "");
    const unsigned half = project.Label("_half"), main = project.Label("_main");
    std::string table =
        "*GLOBAL_FILE:main.c\n"
        "points struct[2] 10 20 0 {\nx BYTE 1 0:0~2\ny BYTE 1 0:8~14\nnext struct* 1 2\n"
        "u union 2 3 1 {\nw int 2 0\nb char[2] 2 0\n}\n}\n" +
        Format("steps const int[2] 4 %X\n", project.Label("_steps") - 1) +
        "name const char* 2 2A\nflag bit 1 2C.0\ntotal static long 4 2D\n"
        "*GLOBAL_FILE:" PROGRAM_FOLDER "/Include/Velmor_Corvo01.h\nPBD BYTE 1 @6:FPLANE\n"
        "*AUTO_FILE:main.c\n" +
        Format("@half %X %X {\nvalue int 2 32\ncalls BYTE 1 31\n}\n", half, project.Label("_half?end") - 1) +
        Format("@main %X %X {\ni BYTE 1 34\n}\n", main, project.Label("_main?end") - 1);
    EXPECT_EQ(project.Read("p.cfn"), table);

    // Checks that the executable lines of both functions have consecutive addresses.
    const std::string lines = project.Read("p.scd");
    EXPECT_TRUE(lines.starts_with(Format("main %04X main.c\nC FILE 1 {\nmain.c\n", main))) << lines;
    unsigned next = half;
    for (const int line : {10, 11, 15, 16, 18, 19, 20, 21}) {
        const std::string start = Format("\n0 %08X %04X ", line, next);
        const auto at = lines.find(start);
        ASSERT_NE(at, lines.npos) << "no" << start << " in " << lines;
        next = std::stoul(lines.substr(at + start.size(), 4), nullptr, 16) + 1;
    }
    EXPECT_EQ(next, project.Label("_main?end"));
}

// Otherwise, the debugger would show the skipped lines as if they were executed.
TEST(Compiler, NoJumpLeadsThroughSkippedLines) {
    TCProject project;
    EXPECT_EQ(project.Build({{"main", R"(bit yes, no; unsigned char out;
void main(void)
{
    yes = 1;
    if (yes) {
        if (no)
            out = 1;
    } else {
        out = 2;
    }
    if (yes)
        switch (out) {
        case 3: out = 4;
        }
    else
        out = 5;
    out = 6;
}
)"}}),
              "");
    project.RunToEnd();
    for (const int line : {7, 9, 13, 16})
        EXPECT_FALSE(project.Reaches(line)) << line;
    EXPECT_TRUE(project.Reaches(17));
}

TEST(Compiler, TheDebuggerFollowsPointersAndConstants) {
    for (const char *chip : {"Corvo01", "Brant02"}) {
        TCProject project(chip);
        EXPECT_EQ(project.Build({{"main", CVariablesSource}}), "");
        project.RunToEnd();
        project.ExpectVariables();
    }
}

TEST(Compiler, DebuggerDistinguishesVariablesWithTheSameName) {
    TCProject project;
    project.Write("own.h", "static char own;\n");
    EXPECT_EQ(project.Build({{"main", R"(#include "own.h"
char i, only;
void main(void)
{
    char j = 1;
    for (char k = 0; k < 3; k++) {
        char i = k, j = i;
        only += j;
    }
    { const char only[] = {1}; own = only[0]; }
    own = i + j;
}
)"}}),
              "");
    const auto head = [&](const std::string &label) {
        return Format("@main %X %X {\n", project.Label(label), project.Label(label + "?end") - 1);
    };
    EXPECT_EQ(project.Read("p.cfn"),
              "*GLOBAL_FILE:main.c\nown static char 1 20\ni char 1 21\n"
              "only char 1 22\n*AUTO_FILE:main.c\n" +
                  head("_main") + "j char 1 23\nk char 1 24\n}\n" + head("_main?block1") +
                  "i char 1 25\nj char 1 26\n}\n" + head("_main?block2") +
                  Format("only const char[1] 1 %X:PROM\n}\n", project.Label("_main?_only") - 1));
}

TEST(Compiler, VariablesWithFixedAddressesAreListedOnceInTheirScope) {
    TCProject project;
    project.Write("own.h", "struct { char a; } shared @0x48;\n");
    const std::string use = "#include \"own.h\"\nvoid ";
    EXPECT_EQ(project.Build({{"main", use + "main(void) { char port @0x40 = 2; shared.a = port; }\n"},
                             {"other", use + "other(void) { shared.a = 1; }\n"}}),
              "");
    const std::string table = project.Read("p.cfn"),
                      shared = "shared struct 1 @72:FPLANE 0 {\na char 1 0\n}\n";
    EXPECT_TRUE(Contains(table, "{\nport char 1 @64:FPLANE\n}\n")) << table;
    EXPECT_EQ(table.find(shared), table.rfind("shared")) << table;
}

TEST(Compiler, StructuresThatAllPointToEachOtherHaveAShortTable) {
    std::string source;
    for (int i = 0; i < 14; ++i)
        source += Format("struct s%d;\n", i);
    for (int i = 0; i < 14; ++i) {
        source += Format("struct s%d { ", i);
        for (int j = 0; j < 14; ++j)
            source += Format("struct s%d *m%d; ", j, j);
        source += "};\n";
    }
    TCProject project;
    EXPECT_EQ(project.Build({{"main", source + "struct s0 first;\nvoid main(void) {}\n"}}), "");
    const std::string table = project.Read("p.cfn");
    EXPECT_LT(std::count(table.begin(), table.end(), '\n'), 2500);
    EXPECT_TRUE(Contains(table, "\nm13 struct* 1 D\n}\n*AUTO_FILE"))
        << "the members of the structure must be listed";
}

// The C variables at the address where the program of a session is stopped.
class TShownVariables {
public:
    explicit TShownVariables(TDebugSession &session)
        : m_FPlane(session.Simulator.ReadMemory(TMemorySpace::FPlane)), m_nPC(session.PC()) {
        const auto *image = reinterpret_cast<const std::uint8_t *>(m_FPlane.data());
        m_Variables.SetPlanes({{{{0, 0x80}, {0x20, 0x80}, {}, {}}}}, {image, 256}, {});
        EXPECT_TRUE(m_Variables.LoadFromFile(session.DebugFile(".cfn"), session.Listing));
    }
    QString Value(const QString &expression) const {
        return m_Variables.EvaluateWatchExpression(expression, m_nPC).value_or("none");
    }

private:
    const QByteArray m_FPlane;
    const int m_nPC;
    TNodeTree m_Tree;
    TVariable m_Variables{m_Tree};
};

// The comments in the sample projects state which values the programs compute. The debugger must show
// the same values.
TEST(CSamples, WeatherStationComputesTheValuesInItsComments) {
    TDebugSession session("WeatherStation", "Corvo01");
    session.Compiler = "C";
    session.BreakAt("while (done)");
    EXPECT_EQ(session.Go(), "while (done)");

    const TShownVariables variables(session);
    struct {
        const char *expression, *value;
    } cases[] = {
        {"mean", "[0x0085]"},
        {"total", "[0x00000017]"},
        {"frost", "[1]"},
        {"rain[1][2]", "[07 '']"},
        {"fallen[0][1]", "[0C '']"},
        {"title", "[\"Weather\"]"},
        {"measured[0]", "[0xFFE7]"},
        {"readings[2].date.day", "[00001]"},
        {"readings[2].date.month", "[0100]"},
        {"readings[1].temperature.tenths", "[0x00B7]"},
        {"readings[1].temperature.bytes[1]", "[00 '']"},
        {"warmest->humidity", "[38 '8']"},
        {"warmest->before->date.day", "[11111]"},
        {"day", "[03 '']"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(variables.Value(c.expression), c.value) << c.expression;
}

TEST(CSamples, TheDebuggerShowsTheLocalsOfTheRunningFunction) {
    TDebugSession session("WeatherStation", "Corvo01");
    session.Compiler = "C";
    session.BreakAt("sum += values[i]");
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(session.Go(), "sum += values[i]");

    const TShownVariables variables(session);
    const std::pair<const char *, const char *> cases[] = {
        {"i", "[02 '']"},
        {"sum", "[0x009E]"},
        {"count", "[03 '']"},
        {"*values", "[0xFFE7]"},
        {"day", "[process not accessible]"},
        {"warmest->humidity", "[38 '8']"},
    };
    for (const auto &[expression, value] : cases)
        EXPECT_EQ(variables.Value(expression), value) << expression;
}

TEST(CSamples, StepsFollowTheSource) {
    TDebugSession session("WeatherStation", "Corvo01");
    session.Compiler = "C";
    QStringList lines;
    for (int i = 0; i < 8; ++i)
        lines << session.StepOver();
    const QString loop = "for (day = 0", record = "record(day, 30 + day, measured[day])"; // lines up to ";"
    EXPECT_EQ(lines, QStringList({loop, record, loop, record, loop, record, loop, "warmest = readings"}));
}

TEST(CSamples, LcdShowsTheCount) {
    const struct {
        const char *Project, *Compiler, *Stop, *Shown; // "+": the extra segment of the digit is lit
    } cases[] = {
        {"DeskClock", "C", "tick()", "06+57 06+58 06+59 07+00+ 07+01+"},
        {"TripMeter", "ASM", "call count", "0000+ 0001+ 0002+ 0003+ 0004+"},
    };
    const QByteArray bars = QByteArray::fromHex("3F065B4F666D7D077F6F");
    for (const auto &c : cases) {
        TDebugSession session(c.Project, "Corvo01");
        session.Compiler = c.Compiler;
        session.BreakAt(c.Stop);
        QStringList shown;
        for (int i = 0; i < 5; ++i) {
            session.Go();
            QString digits;
            for (char segments : session.Simulator.ReadMemory(TMemorySpace::RPlane).mid(0x20, 4))
                digits += QString::number(bars.indexOf(char(segments & 0x7F))) + (segments & 0x80 ? "+" : "");
            shown << digits;
        }
        EXPECT_EQ(shown.join(' '), c.Shown);
        EXPECT_EQ(session.Register(0x16), 0x87);
    }
}

TEST(CSamples, TheTrafficLightLetsPeopleCross) {
    TDebugSession session("TrafficLight", "Corvo01");
    session.Compiler = "C";
    session.BreakAt("wait(phases[number].seconds)");
    QStringList lamps;
    for (int i = 0; i < 9; ++i) {
        session.Go();
        lamps << QString::number(session.Register(6), 16);
        session.Simulator.WriteMemory(TMemorySpace::FPlane, 5, i == 1); // presses the button once
    }
    EXPECT_EQ(lamps.join(' '), "14 14 12 11 21 11 13 14 14");
}
