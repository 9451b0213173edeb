#include "tests/SampleProgram.h"
#include "tools/common/Files.h"

#include <gtest/gtest.h>

namespace {

std::string ChipFile(const std::string &name) { return PROGRAM_FOLDER "/Library/CHIPLIB/" + name; }

void Expect0(const std::string &program, const std::string &arguments) {
    const TRun run = RunProgram(program, arguments);
    EXPECT_EQ(run.ExitCode, 0) << program << ": " << run.Output;
}

} // namespace

// Builds a ROM image from a source file, disassembles it and assembles the result. Both images must be equal.
TEST(SampleProgram, RomImageDisassemblesToTheSameProgram) {
    struct {
        const char *project, *chip, *style;
    } cases[] = {
        {"RunningLight", "Corvo01", ""},
        {"DigitCounter", "Corvo01", "-X"},
        {"ReactionTimer", "Brant02", "-L"},
    };
    for (auto &c : cases) {
        const std::string chip = c.chip;
        const TSampleProgram program(c.project, chip);
        const std::string image = program.Folder() + "/" + c.project, again = program.Folder() + "/again";
        Expect0("generate",
                "'-f " + program.DebugFile(".cds") + " -ChipName " + chip +
                    " -IDEVersion v1.0.0 -ICType 9985 -DeviceIDLength 4 -IDNumber 513 -ReuseMaxAddress 0"
                    " -ProductID 1 -ObjectDefault 16383 -SegMax 20 -ComMax 4 -ROMSize 4096 -IC_REUSE_BIT 0"
                    " -ConfigValue 13848 -SystemConfigOrValue 0 -LibraryProtect 0 -Ircf 0 -DataRom 0"
                    " -DataRomStepRange 0 -DataRomAddr 0_0 -LibInforAddress 0'");
        Expect0("dasm",
                "'" + image + ".obj' -C " + chip + " -H 32 -ROMSIZE 4096 " + c.style + " -O '" + again + "'");

        const std::string options = again + ".txt";
        ASSERT_TRUE(WriteWholeFile(options, again + ".$AS\n--cpu " + chip + "\n-e " + again + ".AERR\n"));
        Expect0("Library/CHIPLIB/Fennasm", "--collectivefile '" + options + "'");
        ASSERT_TRUE(WriteWholeFile(options, again + ".o\n--cpu " + chip + "\n-C " +
                                                ChipFile(chip + "_FalxXX.CFG") + "\n-o " + again + ".cds\n"));
        Expect0("Library/CHIPLIB/Fennlink", "--collectivefile '" + options + "'");

        const auto first = ReadWholeFile(program.DebugFile(".cds")), second = ReadWholeFile(again + ".cds");
        ASSERT_TRUE(first && second);
        EXPECT_GT(first->size(), 8192u);
        EXPECT_EQ(WordsOf(first->substr(4)), WordsOf(second->substr(4))) << c.project;
    }
}

// The assembler writes its listing before the linker chooses the addresses of variables and functions. The
// tool Listwright then writes a listing with these addresses.
TEST(SampleProgram, ListwrightAddsTheLinkedWordsToTheListing) {
    const TSampleProgram program("DigitCounter", "Corvo01");
    const std::string commands = program.Folder() + "/commands.txt";
    ASSERT_TRUE(WriteWholeFile(commands, "-DebugFolder " + program.DebugFolder() +
                                             "\n-in main.asm\n-in segments.asm\n-prj DigitCounter\n"));
    Expect0("Listwright", "'" + commands + "'");
    const std::string before = ReadWholeFile(program.DebugFile("main.lst")).value_or("");
    const std::string after = ReadWholeFile(program.DebugFile("main.lst1")).value_or("");
    EXPECT_NE(before.find("000004 01  3000  |         call    segments\n"), std::string::npos);
    EXPECT_NE(after.find("000004 01  3011  |         call    segments\n"), std::string::npos) << after;
}
