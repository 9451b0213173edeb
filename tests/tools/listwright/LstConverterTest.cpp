#include "tools/listwright/LstConverter.h"
#include "tests/tools/Programs.h"
#include "tests/tools/TemporaryFolder.h"
#include "tools/common/Files.h"

#include <gtest/gtest.h>

#include <random>

TEST(Listwright, ReplacesTheWordBeforeTheInstruction) {
    CLstConverter converter;
    converter.ReadLlsFile("0009 ffff 0000 MOVWF x\n"
                          "==== listing ====\n"
                          "0000 2801 x old\n"
                          "0000 2802 x GOTO main\r\n"
                          "0001 00 x NOP\n"
                          "0002 1234567890 x CLRF count\n"
                          "0003 2805 x 00 CALL\n"
                          "0004 2805 x main\n"
                          "0005 2805\n");
    struct {
        const char *line, *expected;
    } cases[] = {
        {"000000 00 2800   GOTO main ; go\r\n", "000000 00 2802   GOTO main ; go\r\n"},
        {"000001 00 0000 NOP\n", "000001 00 00   NOP\n"}, // the "0000" in the address is not replaced
        {"000002 00 01A0 CLRF count", "000002 00 1234567890CLRF count"},
        {"000003 00 CALL\n", "000003 00 CALL\n"}, // no program word before the match text "00 CALL"
        {"000004 main: GOTO main\n", "000004 main: GOTO main\n"}, // no program word before "main"
        {"000005 00 2800 GOTO\n", "000005 00 2800 GOTO\n"},
        {"000009 00 0000 MOVWF x\n", "000009 00 0000 MOVWF x\n"}, // "0009" is in the ignored header
        {"\n", "\n"},
    };
    for (auto &c : cases)
        EXPECT_EQ(converter.ConvertListing(c.line), c.expected);
}

TEST(Listwright, ReadsOptionsOnlyAtTheStartOfALine) {
    CLstConverter converter;
    converter.ParseCommandFile(
        "-DebugFolder  C:\\my -in here\\DEBUGFILE \r\n"
        "-in C:\\my -in here\\src.d\\Main.C\r\n-in a.h\r\n-in \\x\\b.asm\r\n-prj demo\r\n");
    EXPECT_EQ(converter.Listings(), (std::vector<std::string>{"C:/my -in here/DEBUGFILE/Main.lst",
                                                              "C:/my -in here/DEBUGFILE/b.lst"}));
    EXPECT_EQ(converter.LlsPath(), "C:/my -in here/DEBUGFILE/demo.lls");
}

TEST(Listwright, StopsAtTheFirstMissingListing) {
    TemporaryFolder folder;
    auto write = [&folder](const char *name, const std::string &text) {
        ASSERT_TRUE(WriteWholeFile(folder / name, text));
    };
    write("commands", "-DebugFolder " + folder.Path + "\n-in a.c\n-in missing.c\n-in b.asm\n-prj p\n");
    write("a.lst", "000000 00 0000 NOP\n");
    write("b.lst", "000000 00 0000 NOP\n");
    EXPECT_EQ(RunProgram("Listwright", folder / "commands").ExitCode, 0);
    EXPECT_EQ(ReadWholeFile(folder / "a.lst1"), "000000 00 0000 NOP\n")
        << "without an .lls file, the listing is copied";
    EXPECT_EQ(ReadWholeFile(folder / "b.lst1"), std::nullopt);

    write("P.LLS", "====\n0000 3FFF x NOP\n");
    write("Missing.LST", "");
    const TRun run = RunProgram("Listwright", folder / "commands");
    EXPECT_EQ(run.ExitCode, 0);
    EXPECT_EQ(run.Output, "");
    EXPECT_EQ(ReadWholeFile(folder / "b.lst1"), "000000 00 3FFF NOP\n");
    EXPECT_EQ(RunProgram("Listwright", "").ExitCode, 0);

    // If a listing is missing, the results of the earlier build are deleted.
    std::filesystem::remove(folder / "a.lst");
    EXPECT_EQ(RunProgram("Listwright", folder / "commands").ExitCode, 0);
    EXPECT_EQ(ReadWholeFile(folder / "a.lst1"), std::nullopt);
    EXPECT_EQ(ReadWholeFile(folder / "b.lst1"), std::nullopt);
}

TEST(Listwright, SurvivesRandomText) {
    std::mt19937 random(1);
    const char *pieces[] = {"-in ", "-prj ", "-DebugFolder ", "====", "\n", " ", "\t",
                            "0000", "00",    "NOP",           ".c"};
    auto text = [&] {
        std::string made;
        for (int i = random() % 60; i > 0; --i)
            made += pieces[random() % std::size(pieces)];
        return made;
    };
    for (int run = 0; run < 5000; ++run) {
        CLstConverter converter;
        converter.ParseCommandFile(text());
        converter.ReadLlsFile("====\n" + text());
        const std::string listing = text();
        EXPECT_GE(converter.ConvertListing(listing).size(), listing.size()) << listing;
    }
}
