#include "ide/build/Librarian.h"
#include "ide/debugger/LSTObject.h"
#include "ide/emulator/ChipCore.h"
#include "ide/emulator/Core.h"
#include "ide/picc/HiTech.h"
#include "ide/picc/PiccBuildEngine.h"
#include "ide/picc/PiccSearch.h"
#include "ide/picc/TemporaryFileSwap.h"
#include "ide/texts/Multilanguage.h"
#include "tests/ide/build/EngineTest.h"
#include "tests/ide/picc/PiccInstallation.h"
#include "tests/sample/CPrograms.h"
#include "tools/common/Disassembly.h"
#include "tools/common/HexRecord.h"

#include <QDataStream>
#include <QScopedValueRollback>

#include <sys/wait.h>
#include <unistd.h>

namespace {

// Builds projects with a copy of the external C compiler.
class PiccBuild : public EngineTest {
protected:
    PiccBuild() {
        InstallPicc(Home.path());
        EXPECT_TRUE(Chip.Load(TChipProperty::FilePath("Brant02")));
        Project.m_ChipType = "Brant02";
        Project.m_Compiler = "PICC";
        Project.m_ConfigValue = 0x5810;
        OriginalFiles = CompilerFiles();
    }

    bool BuildPicc() {
        TPiccBuildEngine engine(Host, Project, Chip, Ui, Search);
        const bool isBuilt = engine.BuildProject();
        Result = std::move(engine.Result);
        EXPECT_EQ(CompilerFiles(), OriginalFiles);
        return isBuilt;
    }
    QList<QByteArray> CompilerFiles() const {
        QList<QByteArray> contents;
        for (const char *file : {"include/pic.h", "include/pic16f883.h", "dat/picc.ini"})
            contents << ReadFile(Home.filePath(QString("PICC/") + file)).value_or("(none)");
        return contents;
    }
    std::string AllMessages() const { return (Host.Messages + Host.Output).join('\n').toStdString(); }

    TPiccSearch Search;
    QList<QByteArray> OriginalFiles;
};

// Returns a program that needs more than one ROM page, and calls functions in other pages.
QByteArray LongProgram() {
    QByteArray text =
        "unsigned int out;\nunsigned char list[3];\nunsigned char f0(unsigned char x) { return x + 1; }\n";
    for (int i = 1; i < 9; ++i) {
        text += QString("unsigned char f%1(unsigned char x) {\n").arg(i).toUtf8();
        for (int k = 0; k < 4; ++k)
            text += QString("if (x & 1) x = x * 3 + %1; else x = (x >> 1) ^ f%2(x);\n"
                            "list[x % 3] += x; switch (x & 7) { case 0: x -= %1; break; case 1: x += 5; }\n")
                        .arg(k)
                        .arg(i * k % i)
                        .toUtf8();
        text += "return x; }\n";
    }
    text += "void main(void) {\n";
    for (int i = 1; i < 9; i += 3)
        text += "out += f" + QByteArray::number(i) + "(out);\n";
    return text + "}\n";
}

// Loads the instructions from the compiler's HEX file into a simulated chip.
void LoadHexFile(TCore &core, const QString &path) {
    const auto table = ReadCoeFile(PROGRAM_FOLDER "/Library/CHIPLIB/Corvo09.COE");
    ASSERT_TRUE(table);
    for (const QString &line : ReadLines(path, 0).value_or(QStringList())) {
        THexRecord record;
        if (ReadHexRecord(line.toStdString(), record) != THexError::None || record.Type != 0) continue;
        for (std::size_t i = 0; i < record.Data.size(); i += 2) {
            const int word = record.Data[i + 1] << 8 | record.Data[i];
            const TCoeEntry *entry = FindInstruction(*table, word);
            ASSERT_TRUE(entry) << line.toStdString();
            const TOperands operands = OperandsOf(*entry, word, false);
            core.SetInstruction((record.Address + int(i)) / 2, *FindInstruction(entry->mnemonic),
                                operands.first, operands.second, word);
        }
    }
}

// Loads the translated program in the same way as the IDE's simulator.
void LoadListing(TCore &core, const QString &path) {
    TLSTObject listing;
    listing.LoadFromFile(path);
    ASSERT_GT(listing.GetCount(), 0u);
    for (uint32_t address = 0; address < listing.GetCount(); ++address) {
        const LST record = listing.GetRecord(address);
        if (const TInstructionKind *kind = FindInstruction(record.strOPCodeName.toStdString()))
            core.SetInstruction(address, *kind, record.uiSubCode, record.uiParameter, record.uiOPCode);
    }
}

} // namespace

TEST_F(PiccBuild, TranslatedProgramRunsLikeHexFile) {
    static const std::vector<std::uint8_t> noStops(TCore::ProgramSize);
    std::vector<QByteArray> programs{BankedProgram.source, LongProgram()};
    for (int i = 0; i < 4; ++i)
        programs.push_back(CPrograms[i].source);
    AddSource("src/main.c");
    for (const QByteArray &program : programs) {
        SCOPED_TRACE(program.left(60).toStdString());
        Write("src/main.c", program);
        ASSERT_TRUE(BuildPicc()) << AllMessages();
        TCore cores[2];
        for (TCore &core : cores)
            ConfigureCore(core, Chip, "Brant02");
        LoadHexFile(cores[0], File("DEBUGFILE/main.hex"));
        LoadListing(cores[1], File("DEBUGFILE/Demo.dlst"));
        int steps = 0, highest = 0;
        for (bool isRunning = true; isRunning && steps < 200'000; ++steps) {
            const int before = cores[0].PC;
            for (TCore &core : cores) {
                int one = 1;
                core.Execute(one, noStops, true);
            }
            isRunning = cores[0].PC != before && !cores[0].Events;
            highest = std::max<int>(highest, cores[0].PC);
            ASSERT_EQ(cores[0].PC, cores[1].PC) << "step " << steps << " at " << before;
            ASSERT_EQ(cores[0].W, cores[1].W) << "step " << steps << " at " << before;
            ASSERT_TRUE(cores[0].FPlane == cores[1].FPlane) << "step " << steps << " at " << before;
        }
        EXPECT_GT(steps, 10);
        EXPECT_LT(steps, 200'000);
        EXPECT_EQ(highest > 0x800, program == programs[1]);
    }
}

TEST_F(PiccBuild, CompilerGetsHeaderOfProjectChip) {
    Chip.Config->ChipName = "Brant02X"; // an unknown name, so the chip maker's tools fail
    AddSource("main.c", "void main(void) {}\n");
    EXPECT_FALSE(BuildPicc());
    EXPECT_TRUE(QFile::exists(File("DEBUGFILE/main.hex"))) << AllMessages();
}

TEST_F(PiccBuild, LastAddressIsShownAndSecondProgramIsLimited) {
    AddSource("main.c", "const char last @0xFFF = 1;\nvoid main(void) {}\n");
    _CfgNode field;
    field.Name = "REUSE";
    field.BitCount = 1;
    field.Options = {{"Second time program", 0}};
    Chip.Config->ConfigBits = {field};
    for (const int limit : {0x1000, 0xFFF}) {
        Chip.Config->ReuseMaxAddress = limit;
        EXPECT_EQ(BuildPicc(), limit == 0x1000) << AllMessages();
        EXPECT_TRUE(Host.Output.contains("Max Code Address = 4095 = FFFh")) << AllMessages();
    }
    EXPECT_EQ(Host.Messages, QStringList("Build fail ! Code Size bigger than Reuse Max Address."));
}

TEST_F(PiccBuild, CompilerListingIsKeptIfAssemblerUsesSameName) {
    Project.m_ProjectName = "main.prj";
    AddSource("main.c", "void main(void) {}\n");
    ASSERT_TRUE(BuildPicc()) << AllMessages();
    EXPECT_TRUE(Content("DEBUGFILE/main.lst").contains("function _main")) << AllMessages();
}

TEST_F(PiccBuild, CallsThatAreTooDeepAreReportedOnce) {
    QByteArray source = "int out;\nint f0(int n) { return n + 1; }\n";
    for (int i = 1; i < 9; ++i)
        source += QString("int f%1(int n) { return f%2(n) + 1; }\n").arg(i).arg(i - 1).toUtf8();
    AddSource("main.c", source + "void main(void) { out = f8(1); }\n");
    ASSERT_TRUE(BuildPicc()) << AllMessages();
    EXPECT_EQ(Host.Output.filter("main > f8 > f7").size(), 1) << AllMessages();
    EXPECT_EQ(Result.Messages.Warnings, 1) << AllMessages();
}

TEST_F(PiccBuild, FailedToolIsReportedAndLeavesNoOldProgram) {
    const QByteArray complaining =
        "cat > \"$(sed -n 's/^-e\\(.*\\.cerr\\) .*/\\1/p' \"${1#@}\")\" <<'END'\n"
        "HI-TECH C (C) Copyright\nLinker               0.01s\n"
        "main.c(3):(col=1): Error (1): no Linker here\nmain.c(4):(col=2): Warning (2): TOTAL loss\nEND\n";
    const struct {
        const char *Tool;
        QByteArray Script;
        QString Reason;
    } cases[] = {
        {"PICC/bin/picc", "kill -9 $$", "Error: the compiler has not created a program"},
        {"PICC/bin/picc", "echo no licence", "no licence"},
        {"PICC/bin/picc", complaining, "main.c(3):(col=1): Error (1): no Linker here"},
        {"PICC/bin/picc", complaining, "main.c(4):(col=2): Warning (2): TOTAL loss"},
        {"PICC/bin/picc", complaining, "1 Error(s), 1 Warning(s)"},
        {"Library/CHIPLIB/Corvo09.COE", "", "Can not find coe file!"},
        {"Library/CHIPLIB/Fennasm", "exit 0", "Error: " + File("DEBUGFILE/Demo.o") + " was not written"},
        {"Library/CHIPLIB/Fennlink", "exit 0", "Link error !!"},
        {"generate", "", "Generate error !!"},
    };
    AddSource("main.c", "unsigned char n;\nvoid main(void) { n = 1; }\n");
    for (const auto &c : cases) {
        SCOPED_TRACE(c.Tool + c.Script.toStdString());
        const auto tool = ReadFile(Home.filePath(c.Tool)).value_or("");
        ASSERT_TRUE(BuildPicc()) << AllMessages();
        Host.Messages.clear();
        Replace(c.Tool, c.Script);
        EXPECT_FALSE(BuildPicc());
        EXPECT_TRUE((Host.Messages + Host.Output).contains(c.Reason)) << AllMessages();
        EXPECT_FALSE(Host.Output.contains("Linker               0.01s"));
        EXPECT_GT(Result.Messages.Errors, 0);
        EXPECT_FALSE(QFile::exists(File("DEBUGFILE/Demo.BIN")));
        // The old image is kept until the new program has been linked.
        EXPECT_EQ(QFile::exists(File("Demo.hex")), QString(c.Tool) != "generate");
        QFile::remove(Home.filePath(c.Tool));
        ASSERT_TRUE(WriteFile(Home.filePath(c.Tool), tool));
        QFile::setPermissions(Home.filePath(c.Tool), QFile::ReadOwner | QFile::ExeOwner);
    }
    QFile::remove(Home.filePath("Symbridge")); // a build succeeds without it
    EXPECT_TRUE(BuildPicc()) << AllMessages();
    EXPECT_TRUE(Host.Output.contains(
        "Symbridge has not created any debug information, so the program cannot be debugged in C."));
}

TEST_F(PiccBuild, BuildFailsWithoutOverwritingUserFiles) {
    AddSource("main.c", "void main(void) {}\n");
    const QByteArray mine = "; mine\n", translation = "\n;.CPU  Brant02\n";
    Write("Demo.lpp", mine); // a library that other projects use
    EXPECT_TRUE(BuildPicc()) << AllMessages();
    EXPECT_TRUE(Content("Demo.asm").startsWith(translation));
    EXPECT_TRUE(BuildPicc()) << AllMessages();
    EXPECT_EQ(Content("Demo.lpp"), mine);
    auto isInTheWay = [&](const QByteArray &text) {
        Write("Demo.asm", text);
        return !BuildPicc() && Content("Demo.asm") == text &&
               Host.Output.last().startsWith("Error: the build would overwrite " + File("Demo.asm"));
    };
    EXPECT_TRUE(isInTheWay(mine));
    Project.AddFile("Demo.asm");
    EXPECT_TRUE(isInTheWay(translation));
    Project.RemoveFile("Demo.asm");
    QFile::remove(File("Demo.asm"));

    const QString compiler = Home.filePath("PICC/bin/picc");
    Host.ForbiddenCompiler = compiler;
    EXPECT_FALSE(BuildPicc());
    EXPECT_TRUE(
        Host.Output.contains("Error: " + compiler + " was not started, because it has not been approved"))
        << AllMessages();
    EXPECT_FALSE(LibrarianOf(Host, Project).CreateLibrary(File("My.lpp"), {File("main.c")}));
    EXPECT_FALSE(QFile::exists(File("My.lpp")));
    Host.ForbiddenCompiler.clear();

    QFile::setPermissions(compiler, QFile::ReadOwner);
    EXPECT_FALSE(BuildPicc());
    EXPECT_EQ(Host.Output.last(), "Error: " + compiler + " could not be started");

    // The root user can write to any file. To make writing fail for every user, the test creates a folder
    // with the name of the file.
    const QString header = Home.filePath("PICC/include/pic.h");
    QFile::remove(header);
    ASSERT_TRUE(QDir().mkpath(header + "/x"));
    OriginalFiles = CompilerFiles();
    EXPECT_FALSE(BuildPicc());
    EXPECT_EQ(Host.Output.last(), "Error: cannot replace " + header +
                                      ". Please check your access rights and the free disk space.");

    Project.m_ProjectFolder = File("a b");
    ASSERT_TRUE(QDir().mkdir(Project.m_ProjectFolder));
    EXPECT_FALSE(BuildPicc());
    EXPECT_EQ(Host.Output.last(), "Error : Project path error! Please delete space character. ");
}

TEST_F(PiccBuild, CompilerAndIdeCanBeBehindLinks) {
    const QString real = Home.filePath("PICC/bin/real"), home = File("My IDE");
    const QString include = Home.filePath("PICC/include"), headers = File("headers");
    ASSERT_TRUE(QFile::rename(Home.filePath("PICC/bin/picc"), real));
    ASSERT_TRUE(QFile::rename(include, headers) && QFile::link(headers, include));
    ASSERT_TRUE(QFile::rename(headers + "/pic.h", headers + "/real.h") &&
                QFile::link("real.h", headers + "/pic.h"));
    Replace("PICC/bin/picc", "grep -q '\r' \"${1#@}\" || exec '" + real.toUtf8() + "' \"$@\"\n");
    ASSERT_TRUE(QFile::link(Home.filePath("PICC/bin/picc"), File("picc")) && QFile::link(Home.path(), home));
    qputenv("ZENTRA_HOME", home.toUtf8());
    Project.m_PiccPath << File("picc");
    Project.AddPath("HeaderPath", "D:\\our common"); // a folder on another machine
    AddSource("main.c", "#include <htc.h>\nvoid main(void) { PBD = 1; }\n");
    EXPECT_TRUE(BuildPicc()) << AllMessages();
    EXPECT_EQ(Host.Output.filter("Include path exception"),
              QStringList("Include path exception warning ( space error ) : " + home + "/Include"));
    EXPECT_TRUE(LibrarianOf(Host, Project).CreateLibrary(File("My.lpp"), ObjectsOf(Project)))
        << AllMessages();
}

TEST_F(PiccBuild, ProjectCannotAddCompilerOptions) {
    const QString mine = Write("mine.txt", "mine");
    AddSource("main.c", "void main(void) {}\n");
    for (const QString &option :
         QStringList{"-M" + mine, "--opt=all -M" + mine, "--outdir=..", "all\n--outdir=.."}) {
        Project.m_PiccOPT = option;
        EXPECT_FALSE(BuildPicc()) << option.toStdString();
    }
    EXPECT_EQ(Content("mine.txt"), "mine");
    Project.m_PiccOPT = "--OPT=default,+asm,-speed,9";
    EXPECT_TRUE(BuildPicc()) << AllMessages();

    Project.AddFile("a -M" + mine + "/b.c");
    EXPECT_FALSE(BuildPicc());
    EXPECT_TRUE(Host.Output.last().endsWith("contains a space. Please rename the file or folder."))
        << AllMessages();
}

TEST_F(PiccBuild, LibraryCanBeUsedInAnotherProject) {
    AddSource("twice.c", "unsigned char twice(unsigned char n) { return 2 * n; }\n");
    AddSource("half.c", "unsigned char half(unsigned char n) { return n / 2; }\n");
    Project.SetLibraryProject();
    ASSERT_TRUE(BuildPicc()) << AllMessages();
    EXPECT_EQ(LibraryOf(Project), File("Demo.lpp"));
    TLibrarian librarian = LibrarianOf(Host, Project);
    EXPECT_EQ(librarian.ListLibrary(LibraryOf(Project)), QStringList({"half.p1", "twice.p1"}));
    EXPECT_TRUE(librarian.DeleteMembers(LibraryOf(Project), {"half.p1"}));
    EXPECT_EQ(librarian.ListLibrary(LibraryOf(Project)), QStringList("twice.p1"));
    EXPECT_FALSE(librarian.CreateLibrary(LibraryOf(Project), {File("twice.c")}));
    EXPECT_TRUE(librarian.CreateLibrary(LibraryOf(Project), ObjectsOf(Project)));
    EXPECT_EQ(librarian.ListLibrary(LibraryOf(Project)), QStringList({"twice.p1", "half.p1"}));

    TProjectManager user;
    std::swap(user, Project);
    Project.m_ProjectFolder = File("User");
    Project.m_ProjectName = "User.prj";
    Project.m_ChipType = "Brant02";
    Project.m_Compiler = "PICC";
    AddSource("User/main.c", "unsigned char twice(unsigned char), n;\nvoid main(void) { n = twice(n); }\n");
    Project.m_CFiles.clear();
    Project.AddFile("main.c");
    EXPECT_FALSE(BuildPicc());
    Project.AddFile(File("Demo.lpp"));
    EXPECT_TRUE(BuildPicc()) << AllMessages();
}

TEST_F(PiccBuild, SourcesWithSameNameAreRefused) {
    AddSource("main.c", "void one(void);\nvoid main(void) { one(); }\n");
    AddSource("a/util.c", "void one(void) {}\n");
    ASSERT_TRUE(BuildPicc()) << AllMessages();
    AddSource("b/Util.c", "void two(void) {}\n");
    const QString both = "Error: " + File("a/util.c") + " and " + File("b/Util.c") + " have the same ";
    EXPECT_FALSE(BuildPicc());
    EXPECT_EQ(Host.Output.last(), both + "object file. Please rename one of them.");
    EXPECT_FALSE(
        LibrarianOf(Host, Project).CreateLibrary(File("My.lpp"), ObjectsOf(Project), SourcesOf(Project)));
    EXPECT_TRUE(Host.Output.contains(both + "name in the library. Please rename one of them."))
        << AllMessages();
    EXPECT_FALSE(QFile::exists(File("My.lpp")));
}

TEST(Lpp, MembersCanBeNamesAndPaths) {
    using namespace std::literals;
    const auto library = "lib\0^main.p1\0^note.txt\0\1K:\\a\\b.obj\0k/l\0/home/c.p1\0^main.p1\0"s;
    EXPECT_EQ(MembersOfLpp(QByteArray::fromStdString(library)),
              QStringList({"main.p1", "K:\\a\\b.obj", "/home/c.p1"}));
    const QScopedValueRollback language(g_iLanguage, 1u);
    EXPECT_EQ(MembersOfLpp("\x81^sub.p1"), QStringList("sub.p1"));
    EXPECT_EQ(MembersOfLpp("\x81"
                           "D:\\\xD6\xD0.obj"),
              QStringList("D:\\\u4E2D.obj"));
}

TEST_F(PiccBuild, MakersToolchainBuildsSameProject) {
    Project.m_ToolSuite = "Fenncc";
    AddSource("src/main.c", BankedProgram.source);
    TBuildEngine engine(Host, Project, Chip, Ui, PiccProjectBuild);
    EXPECT_TRUE(engine.BuildProject()) << AllMessages();
    EXPECT_GT(engine.Result.CodeSize, 10);
    EXPECT_EQ(Host.Output.filter("Warning:"),
              QStringList("Warning: the image files cannot store these configuration settings: XRSTE"));
    const TToolOptions options(Project, Chip, Ui, PiccProjectBuild);
    EXPECT_EQ(options.Compiler(options.Source("src/main.c")).mid(4, 3),
              QStringList({"-c Brant02", "-b 4", "--signed-chars"}));
    EXPECT_TRUE(options.Generate(0xD810).contains(" -ConfigValue 6160 ")); // keeps only the lower 14 bits
    EXPECT_EQ(LibraryOf(Project), File("Demo.lib"));
    EXPECT_EQ(ObjectsOf(Project), QStringList(File("DEBUGFILE/src/main.o")));
    EXPECT_TRUE(TBuildEngine(Host, Project, Chip, Ui, PiccFileBuild).CompileFile(File("src/main.c")))
        << AllMessages();
}

TEST_F(PiccBuild, WarnsOfConfigurationAndEepromData) {
    AddSource("main.c", "void main(void) {}\n");
    // For __CONFIG(), the real compiler writes a word to the address 0x2007.
    const QString compiler = Home.filePath("PICC/bin/picc");
    ASSERT_TRUE(QFile::rename(compiler, compiler + "-real"));
    const auto buildWith = [&](const char *record) {
        Host.Output.clear();
        Replace("PICC/bin/picc", QByteArray("\"$0-real\" \"$@\" && sed -i \"s/^:00000001FF/") + record +
                                     "\\n&/\" DEBUGFILE/main.hex\n");
        EXPECT_TRUE(BuildPicc()) << AllMessages();
        return Host.Output.filter("Warning:");
    };
    EXPECT_EQ(buildWith(":02400E001F5839"), QStringList()); // only the oscillator trim differs
    EXPECT_EQ(buildWith(":024000000100BD"), QStringList()); // __IDLOC() does not change the settings
    EXPECT_EQ(buildWith(":02400E0090D848"),
              QStringList("Warning: __CONFIG() replaces these project settings in the image files, but not "
                          "on the board: PROTECT, WDTE"));
    // For the EEPROM data, the compiler writes one word for each byte, after the configuration word.
    EXPECT_EQ(buildWith(":04420000FF00FF00BC"), QStringList()); // the EEPROM stays erased
    EXPECT_EQ(buildWith(":04420000FF000500B6"),
              QStringList("Warning: the image files cannot store the program's EEPROM data"));
}

// The program could rely on an interrupt routine in such a file.
TEST_F(PiccBuild, WarnsOfAssemblerFiles) {
    AddSource("main.c", "void main(void) {}\n");
    AddSource("tick.asm", ".org 4\n reti\n");
    EXPECT_TRUE(BuildPicc()) << AllMessages();
    EXPECT_EQ(Host.Output.filter("Warning:"),
              QStringList("Warning: assembler files are not built with the external C compiler: tick.asm"));
    EXPECT_EQ(Result.Messages.Warnings, 1);
}

TEST_F(PiccBuild, MakersToolchainCreatesAndUsesLibraries) {
    Project.m_ToolSuite = "Fenncc";
    AddSource("twice.c", "unsigned char twice(unsigned char n) { return 2 * n; }\n");
    auto build = [&] { return TBuildEngine(Host, Project, Chip, Ui, PiccProjectBuild).BuildProject(); };
    Project.SetLibraryProject();
    ASSERT_TRUE(build() && MakeProjectLibrary(Host, Project)) << AllMessages();
    Project.m_ProjectType = "prj";
    Project.m_ProjectName = "User.prj";
    Project.m_CFiles.clear();
    AddSource("main.c", "unsigned char twice(unsigned char), n;\nvoid main(void) { n = twice(n); }\n");
    EXPECT_FALSE(build());
    Project.AddFile("Demo.lib");
    EXPECT_TRUE(build()) << AllMessages();
}

TEST_F(PiccBuild, HexFileIsTranslatedIntoAssembler) {
    Hi_Tech translation;
    auto table = ReadCoeFile(PROGRAM_FOLDER "/Library/CHIPLIB/Corvo09.COE").value();
    for (TCoeEntry &entry : table) // in some tables, the second operand begins at bit 6
        if (entry.kind == TCoeKind::TwoSplitAt7) entry.kind = TCoeKind::TwoSplitAt6;
    Write("a.COE", QByteArray::fromStdString(WriteCoeTable(table)));
    ASSERT_TRUE(translation.LoadInstructionTable(File("a.COE")));
    Write("a.hxl", "HI-TECH\n00000000: ####--\n");
    const std::pair<int, int> words[] = {
        {0x804, 0x1420}, {0x805, 0x2005}, {0x806, 0x3FFF}, {0x2007, 0x1234}, {0x2100, 0x3FFF}};
    QByteArray hex = ":020000040001F9\n:020000007E156B\n" // bytes beyond the first 64K, which are ignored
                     ":020000040000FA\n:030000008A150559\n:0100030020DC\n";
    for (const auto &[address, word] : words)
        hex += HexWordRecord(2 * address, word) + "\r\n";
    Write("a.hex", hex + ":00000001FF\n");
    ASSERT_TRUE(translation.ReadHexFile(File("a.hex")));
    EXPECT_EQ(translation.Source("Brant02", 0x1000), "\n;.CPU  Brant02\n\n\n.code  \n\n"
                                                     "\tBSF     $a,$3    ; 0000, 158A\n"
                                                     "\tGOTO    _L805    ; 0001, 2005\n"
                                                     "\tNOP              ; 0002,   --\n"
                                                     "\n.org 0x804 \n_L804:\n"
                                                     "\tBSF     $20,$0   ; 0804, 1420\n"
                                                     "\n.org 0x805 \n_L805:\n"
                                                     "\tGOTO    _L805    ; 0805, 2005\n"
                                                     "\t3FFF             ; 0806, 3FFF\n"
                                                     "\t;;BCF     $34,$4 ; 2007, 1234\n"
                                                     "\t;;3FFF           ; 2100, 3FFF\n"
                                                     "\n.end  \n\n");
    EXPECT_EQ(translation.m_ConfigValue, 0x1234);
    for (const char *damaged : {":00000001FF\n", ":0200000000157E6B\n", ":020000008A155F\n", ""}) {
        Write("a.hex", damaged);
        EXPECT_FALSE(translation.ReadHexFile(File("a.hex"))) << damaged;
    }
}

TEST_F(PiccBuild, SwappedFilesAreRestoredAfterCrash) {
    const QString compiler = Home.filePath("PICC/bin/picc"), fresh = Home.filePath("PICC/include/new.h");
    const QMap<QString, QString> files{{"include/pic.h", Write("ours.h", "ours")},
                                       {"dat/picc.ini", File("missing")},
                                       {"include/pic16f883.h", Write("chip.h", "chip")},
                                       {"include/new.h", File("chip.h")}};
    auto replaceFilesAndCrash = [&] {
        if (const pid_t child = ::fork()) return ::waitpid(child, nullptr, 0);
        auto *swap = new TTemporaryFileSwap(compiler); // never deleted, so it cannot restore the files
        ::_exit(swap->Reserve(0) && swap->Replace(files));
    };
    replaceFilesAndCrash();
    EXPECT_EQ(CompilerFiles(), QList<QByteArray>({"ours", "chip", OriginalFiles[2]}));
    EXPECT_TRUE(QFile::exists(fresh));
    ASSERT_TRUE(WriteFile(Home.filePath("PICC/include/pic16f883.h"), "a new version"));
    OriginalFiles[1] = "a new version";
    {
        TTemporaryFileSwap next(compiler); // the next build, before the IDE has started again
        ASSERT_TRUE(next.Reserve(0) && next.Replace(files));
        EXPECT_EQ(CompilerFiles(), QList<QByteArray>({"ours", "chip", OriginalFiles[2]}));
        RestoreSwappedFiles({compiler}); // as if a second IDE started now
        EXPECT_FALSE(TTemporaryFileSwap(compiler).Reserve(50));
        EXPECT_EQ(CompilerFiles(), QList<QByteArray>({"ours", "chip", OriginalFiles[2]}));
    }
    EXPECT_EQ(CompilerFiles(), OriginalFiles);
    replaceFilesAndCrash();
    RestoreSwappedFiles({compiler});
    EXPECT_EQ(CompilerFiles(), OriginalFiles);
    EXPECT_FALSE(QFile::exists(fresh));
}

// Earlier versions of the IDE stored the record in the program folder, and used absolute paths in it.
TEST_F(PiccBuild, FilesSwappedByEarlierVersionAreRestored) {
    const QString header = Home.filePath("PICC/include/pic.h"), record = Home.filePath("PiccFiles.sav");
    QByteArray content;
    QDataStream(&content, QIODevice::WriteOnly)
        << quint32(1) << header << true << OriginalFiles[0] << QByteArray("ours");
    ASSERT_TRUE(WriteFile(header, "ours") && WriteFile(record, content));
    RestoreSwappedFiles({});
    EXPECT_EQ(CompilerFiles(), OriginalFiles);
    EXPECT_FALSE(QFile::exists(record));

    // A forged record in the compiler's folder cannot change files outside of "include" and "dat".
    const QString mine = Write("mine", "ours"), program = Home.filePath("PICC/bin/program");
    ASSERT_TRUE(WriteFile(program, "ours"));
    content.clear();
    QDataStream(&content, QIODevice::WriteOnly)
        << quint32(3) << "../../../../../../.." + mine << true << OriginalFiles[0] << QByteArray("ours")
        << QString("bin/program") << true << OriginalFiles[0] << QByteArray("ours")
        << QString("include/../bin/program") << true << OriginalFiles[0] << QByteArray("ours");
    ASSERT_TRUE(WriteFile(Home.filePath("PICC/dat/ZentraFiles.sav"), content));
    RestoreSwappedFiles({Home.filePath("PICC/bin/picc")});
    EXPECT_EQ(Content("mine"), "ours");
    EXPECT_EQ(ReadFile(program), "ours");
}

// With such a record, another user could prevent all users from starting the IDE.
TEST_F(PiccBuild, HugeRecordIsIgnored) {
    QFile record(Home.filePath("PICC/dat/ZentraFiles.sav"));
    ASSERT_TRUE(record.open(QIODevice::WriteOnly) && record.resize(100 << 20));
    RestoreSwappedFiles({Home.filePath("PICC/bin/picc")});
    EXPECT_TRUE(record.exists());
}

// In a shared installation, another user could put such links into the compiler's folders.
TEST_F(PiccBuild, LinksInCompilerFoldersCannotChangeOtherFiles) {
    const QString compiler = Home.filePath("PICC/bin/picc"), header = Home.filePath("PICC/include/pic.h");
    const QString mine = Write("mine", "ours");
    ASSERT_TRUE(QFile::remove(header) && QFile::link(mine, header));
    QByteArray record;
    QDataStream(&record, QIODevice::WriteOnly)
        << quint32(1) << QString("include/pic.h") << true << QByteArray("theirs") << QByteArray("ours");
    ASSERT_TRUE(WriteFile(Home.filePath("PICC/dat/ZentraFiles.sav"), record));
    RestoreSwappedFiles({compiler});
    EXPECT_EQ(Content("mine"), "ours");

    TTemporaryFileSwap swap(compiler);
    EXPECT_FALSE(swap.Reserve(0) && swap.Replace({{"include/pic.h", Write("new.h", "new")}}));
    EXPECT_EQ(Content("mine"), "ours");
    ASSERT_TRUE(QFile::remove(mine));
    EXPECT_TRUE(swap.Replace({{"include/pic.h", File("new.h")}}));
    EXPECT_EQ(ReadFile(header), "new");
    EXPECT_EQ(Content("mine"), "(none)");
}
