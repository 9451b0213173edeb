#include "ide/build/AsmSyntax.h"
#include "ide/build/BuildMessages.h"
#include "ide/build/BuildResult.h"
#include "ide/build/MemoryOverlap.h"
#include "ide/build/SecondTimeProgram.h"
#include "ide/chip/ConfigObject.h"
#include "ide/texts/Multilanguage.h"
#include "tests/ide/ProgramFolder.h"

namespace {

class BuildParts : public ProgramFolderTest {};

} // namespace

TEST_F(BuildParts, CountsErrorsAndWarningsInAllMessageFormats) {
    const struct {
        const char *Line;
        int Errors, Warnings;
    } cases[] = {
        {"/p/main.c(12): error: x", 1, 0},
        {"main.asm(3): Warning: an error is near", 0, 1},
        {"Error #5: cannot open", 1, 0},
        {"LINK: Error: no room", 1, 0},
        {"C:\\p\\main.c: fatal error: no memory", 1, 0},
        {"a.c(1): ERROR x b.c(2): WARNING y", 1, 1},
        {"LINK: Assignment the start address 0x0100", 0, 0},
        {"/p/error.asm(3): note: terror", 0, 0},
        {"LINK: main.o: Error: undefined symbol \"_x\"", 1, 0},
        {"error.c(3): warning: x", 0, 1},
        {"Error(s): 0, Warning(s): 0", 0, 0},
        {"LINK: Warning: error table is empty", 0, 1},
        {"Error: 0, Warning: 0", 0, 0},
        {"Error: 0 Warning: 2", 0, 1},
        {"[Error: 0] [Warning: 0]", 0, 0},
        {"Error: 0 errors", 0, 0},
        {"Error: 0, 3 warnings", 0, 0},
        {"Total Error: 0  Total Warning: 0", 0, 0},
        {"Compiled with error: 0 warning: 0 in 0.3 s", 0, 0},
        {"Error: 0  Code size: 120 words", 0, 0},
        {"Error Count: 00 Warning Count: 00", 0, 0},
        {"Error 0, Warning 0", 0, 0},
        {"Error: 0 is no register", 1, 0},
        {"main.asm(3): Error: 0 is no register", 1, 0},
        {"main.asm(5): Error: 0.5 is not an integer", 1, 0},
        {"main.c(12): syntax error: x", 1, 0},
        {"main.c(12): syntax error: 0 is no type", 1, 0},
        {"Error 0 : value = 5", 1, 0},
        {"main.c(12): warning: bad escape, no error: x", 0, 1},
    };
    for (const auto &c : cases) {
        TMessageCount count;
        count.Add({c.Line});
        EXPECT_EQ(count.Errors, c.Errors) << c.Line;
        EXPECT_EQ(count.Warnings, c.Warnings) << c.Line;
    }
}

TEST_F(BuildParts, LinkOutputHasMessagesAndStartAddress) {
    const TLinkOutput output(Write("a.LERR",
                                   "Fennlink 1.0\r\nLINK: Assignment the start address 0x0100\r\n\r\n"
                                   "a.asm(3): error: Symbol\r\nlinker: done\r\nERROR 5\r\n"));
    EXPECT_EQ(output.m_Items,
              QStringList({"LINK: Assignment the start address 0x0100", "a.asm(3): error: Symbol"}));
    EXPECT_EQ(output.StartAddress(), 0x100);
    EXPECT_EQ(TLinkOutput(File("none")).m_Items, QStringList());
    const TLinkOutput flood(Write("b.LERR", QByteArray("LINK: x\n").repeated(70000)));
    EXPECT_EQ(flood.m_Items.size(), TLinkOutput::Capacity);
}

TEST_F(BuildParts, DecodesPathAndQuotedSourceSeparately) {
    g_iLanguage = 1;
    const QByteArray path = "/\u5BB6/main.c(3): Error: ";
    const QString file =
        Write("a.CERR", path + "\"\xA3\xBB\" is wrong\r\n\r\n" + path + "\"\uFF1B\"\r" + path + "\xC7\xEB\n");
    EXPECT_EQ(ReadMessages(file),
              QStringList({path + "\"\uFF1B\" is wrong", path + "\"\uFF1B\"", path + "\u8BF7"}));
    g_iLanguage = 0;
}

TEST_F(BuildParts, AsmSyntaxFindsConstantsDefinedTwice) {
    const QString main = Write("main.asm", "X .equ 1\n"
                                           "X .equ 1 equ 2\n"
                                           "X equ 1 equ 2 ; the same form\n"
                                           "; X .equ 1 equ 2\n"
                                           "/* X .equ 1 equ 2\n"
                                           "   */ X .EQU 1 EQU 2\n"
                                           "  .include \"Parts/First.inc\"\n"
                                           "  .include second.inc ; in a folder of its own\n"
                                           "  .include \"missing.inc\"\n");
    Write("Parts/First.inc", "\t.include \"First.inc\"\nX\tEQU\t1 equal 2\n");
    Write("More/Second.inc", "X .equal 1 equ 2 ");
    TAsmSyntax syntax({File("More")});
    const QString error = "(%1): Error #42: Syntax error";
    EXPECT_EQ(syntax.CheckAsmSyntax(main),
              QStringList({main + error.arg(2), main + error.arg(6), File("Parts/First.inc") + error.arg(2),
                           File("More/Second.inc") + error.arg(1)}));
}

TEST_F(BuildParts, ConflictFileIsGroupedByAddress) {
    const QString file = Write("demo.CFT", "/my*work/a.c.d/main.asm 10 word 1A05 at 0010\n"
                                           "note\n"
                                           "/my*work/a.c.d/main.asm 12 word 1A06 at 0010\n"
                                           "/my*work/a.c.d/main.asm 12 word 1A06 at 0010\n"
                                           "C:\\x\\b.c 3 word 0000 at 1F \n");
    for (const char *line : {"Overlap, see %1", "Overlap (%1)", "Overlap: see \"%1\"."})
        EXPECT_EQ(ConflictFileOf("LINK: Error: Program Address Conflict or " + QString(line).arg(file)),
                  file);
    EXPECT_EQ(ConflictFileOf("LINK: Error: Program Address Conflict"), "");
    QStringList rows;
    for (const OverLapNode &node : ReadConflictFile(file))
        rows << node.Address + " " + node.FileName + " " + node.Lines.join(", ");
    EXPECT_EQ(rows, QStringList({"0010 /my work/a.c.d/main.asm 10, 12", "1F C:\\x\\b.c 3"}));
}

TEST_F(BuildParts, SecondProgramHasItsOwnRomSize) {
    TConfigObject chip;
    chip.SYSCFGSize = 14;
    chip.ReuseMaxAddress = 2048;
    _CfgNode field;
    field.Name = "reusen";
    field.StartBit = 12;
    field.BitCount = 2;
    field.Options = {{"First", 3}, {"Second time program", 2}};
    const _CfgNode other{
        .Name = "REUSE", .StartBit = 0, .BitCount = 1, .Note = {}, .Options = {{"First", 0}}};
    chip.ConfigBits = {other, field};
    EXPECT_EQ(GetReuseRomSizeOption(chip, 0x2FFF), "--romsize 2048*65535");
    EXPECT_EQ(GetReuseRomSizeOption(chip, 0x3FFF), "");
    EXPECT_EQ(GetReuseRomSizeOption(chip, 0), "");

    for (auto [line, size] : {std::pair("\t ROM: start = $0000, size = $1000, type = ro;\n", 4096),
                              {"ROM: start = $0000, size = $1000;\n", 0},
                              {"RAM: size = $20,\n", 0}})
        EXPECT_EQ(GetRomSizeFromChipCfg(Write("chip.CFG", line)), size) << line;
}
