#include "tests/symbridge/Conversion.h"

#include <cstdlib>

namespace {

struct ProgramRun {
    bool Success;
    std::string Errors;
};

ProgramRun RunProgram(const TemporaryFolder &folder, const std::string &commands,
                      const std::string &setting = "") {
    EXPECT_TRUE(WriteWholeFile(folder / "cfnfiles.txt", commands));
    const std::string line = setting + " '" PROGRAM_FOLDER "/Symbridge' '" + (folder / "cfnfiles.txt") +
                             "' 2>'" + (folder / "errors") + "'";
    const bool success = std::system(line.c_str()) == 0;
    return {success, ReadWholeFile(folder / "errors").value_or("")};
}

} // namespace

TEST(SymbridgeProgram, IgnoresOptionsInsideALine) {
    TemporaryFolder folder;
    ASSERT_TRUE(WriteWholeFile(folder / "a.sdb", "\"1 main.c\n\n"));
    const ProgramRun run = RunProgram(folder, "  -src C:\\half -f done\\main.c  \n"
                                              "-src late, after the file that it selects from\\-lst.c\n"
                                              "-f " +
                                                  (folder / "a.sdb") +
                                                  "\n"
                                                  "-f " +
                                                  (folder / "a.SDB") +
                                                  "\n" // ignored: the extension must be in lower case
                                                  "-src main.c -out_cfn x\n"
                                                  "-lst\n"
                                                  "-out_cfn " +
                                                  (folder / "first") +
                                                  "\n"
                                                  "-out_cfn   " +
                                                  (folder / "a b.cfn") + " \n");
    EXPECT_TRUE(run.Success) << run.Errors;
    EXPECT_EQ(ReadWholeFile(folder / "a b.cfn").value_or("none"),
              "*GLOBAL_FILE:C:\\half -f done\\main.c\n*AUTO_FILE:C:\\half -f done\\main.c\n");
    EXPECT_FALSE(ReadWholeFile(folder / "first"));
}

TEST(SymbridgeProgram, FailuresAreReported) {
    TemporaryFolder folder;
    ASSERT_TRUE(WriteWholeFile(folder / "cut.sdb", "\"1 main.c\n[s RX 0 7 `uc 0 len 1 0 3:0"));
    const std::string output = "-out_cfn " + (folder / "a.cfn") + "\n";
    struct {
        std::string Commands, Error;
        bool Writes;
    } cases[] = {
        {"-f missing.sdb\n", "cannot read \"missing.sdb\"\n", false},
        {"-f missing.sym\n", "cannot read \"missing.sym\"\n", false},
        {"-lst \n", "cannot read \"\"\n", false},
        {"-lst_start missing.lst\n", "cannot read \"missing.lst\"\n", false},
        {"-out_scd /no/such/folder/a.scd\n", "cannot write \"/no/such/folder/a.scd\"\n", true},
        {"-src main.c\n-f " + (folder / "cut.sdb") + "\n",
         (folder / "cut.sdb") + " is incomplete: it ends in the middle of a definition\n", true},
    };
    for (const auto &test : cases) {
        const ProgramRun run = RunProgram(folder, output + test.Commands);
        EXPECT_FALSE(run.Success) << test.Commands;
        EXPECT_EQ(run.Errors, test.Error);
        EXPECT_EQ(std::filesystem::remove(folder / "a.cfn"), test.Writes) << test.Commands;
    }
    CHiTech2Zent converter;
    converter.Run("missing.txt");
    EXPECT_EQ(converter.m_Errors, std::vector<std::string>{"missing.txt\nPath is not exist!"});
}

TEST(SymbridgeProgram, WritesATraceOnlyOnRequest) {
    TemporaryFolder folder;
    ASSERT_TRUE(WriteWholeFile(folder / "a.lst", "23  0004 2805\nno code\n"));
    const std::string commands = "-lst_start " + (folder / "a.lst") + "\n";
    EXPECT_TRUE(RunProgram(folder, commands).Success);
    EXPECT_TRUE(RunProgram(folder, commands, "SYMBRIDGE_TRACE='" + (folder / "trace") + "'").Success);
    EXPECT_EQ(ReadWholeFile(folder / "trace").value_or("none"), "(23)(0004)(2805)\n");
}
