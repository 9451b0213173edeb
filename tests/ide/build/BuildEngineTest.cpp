#include "ide/build/BlankImage.h"
#include "ide/build/Librarian.h"
#include "ide/chip/BinFile.h"
#include "ide/chip/HexFile.h"
#include "tests/ide/build/EngineTest.h"

#include <QScopedValueRollback>

#include <sys/fsuid.h>
#include <sys/stat.h>

namespace {

class BuildEngine : public EngineTest {
protected:
    // Installs a compiler that saves its options in "cc.txt" and always creates the same small program.
    void ReplaceCompiler() {
        Replace("Library/CHIPLIB/Fenncc", "cp \"$2\" \"$ZENTRA_HOME/cc.txt\"\n"
                                          "out=$(sed -n 's/^-e \\(.*\\)\\.CERR\\r$/\\1/p' \"$2\")\n"
                                          "printf '_main: ret\\n' > \"$out.s\"\n: > \"$out.CERR\"\n");
    }
};

} // namespace

TEST_F(BuildEngine, CompilerGetsOneOptionPerLine) {
    Project.m_Compiler = "C";
    Project.m_StkPtrSize = 2;
    Project.AddPath("HeaderPath", Home.path()); // no effect: the compiler gets its subfolder "Include" anyway
    Project.AddPath("HeaderPath", "/my headers");
    AddSource("src/main.c", "");
    ReplaceCompiler();
    EXPECT_TRUE(Build()) << Host.Output.join('\n').toStdString();
    const QString folder = Folder.path(), home = Home.path();
    EXPECT_EQ(ReadFile(Home.filePath("cc.txt")),
              (folder + "/src/main.c\r\n--save-stkptr 2\r\n--project-dir " + folder + "\r\n-e " + folder +
               "/DEBUGFILE/src/main.CERR\r\n--cpu Corvo01\r\n--signed-chars\r\n-g\r\n-d\r\n-T\r\n-Oi \r\n"
               "-D __RAMBANK_SIZE__=2\r\n-I " +
               folder + ";" + home + "/Include;/my headers\r\n")
                  .toUtf8());

    TBuildEngine engine(Host, Project, Chip, Ui, FileBuild);
    EXPECT_TRUE(engine.CompileFile(File("src/main.c"))) << Host.Output.join('\n').toStdString();
    EXPECT_TRUE(
        ReadFile(Home.filePath("cc.txt"))
            ->contains(("\r\n-o " + folder + "/DEBUGFILE/src/main.s\r\n--signed-chars\r\n").toUtf8()));
}

TEST_F(BuildEngine, AssemblerLinkerAndGenerateGetTheirOptions) {
    Project.m_MainFile = "Main.asm";
    for (const char *file : {"a.asm", "main.asm", "/else/where.asm", "x.lib", "link.ini"})
        Project.AddFile(file);
    const TToolOptions options(Project, Chip, Ui);
    const QString folder = Folder.path(), home = Home.path(), chip = home + "/Library/CHIPLIB/";
    const TBuildSource source = options.Source("/else/where.asm");
    EXPECT_EQ(options.Assembler(source, source.Path),
              QStringList({"--project-dir " + folder, "/else/where.asm", "-l", "-D __RAMBANK_SIZE__=2",
                           "--cpu Corvo01", "--defineoldstyle", "-e " + folder + "/DEBUGFILE/where.AERR",
                           "--romsize 4096", "-I " + folder, "-I " + home + "/Include"}));
    EXPECT_EQ(TToolOptions(Project, Chip, Ui, FileBuild).Assembler(source, "where.s").mid(0, 2),
              QStringList({"where.s", "--project-dir " + folder}));
    EXPECT_EQ(options.Assembler(source, "where.s").mid(10), QStringList({"-I " + chip.chopped(1), ""}));

    const QString demo = folder + "/DEBUGFILE/Demo";
    EXPECT_EQ(options.Linker(),
              QStringList({"--project-dir " + folder, "-C " + chip + "Corvo01_FalxXX.CFG", "--cpu Corvo01",
                           "--nullcode 3FFF", "--list " + demo + ".dlst", "-Ln " + demo + ".LBL", "-v",
                           "--mapfile " + demo + ".map", "--dbgfile " + demo + ".dbg", "-e " + demo + ".LERR",
                           "main.o", "where.o", "a.o", folder + "/x.lib", "-o " + demo + ".cds",
                           chip + "runtimeCorvo_Corvo01.lib", "link.ini"}));
    EXPECT_EQ(options.Generate(Project.m_ConfigValue).section(" -ICType", 1),
              " 9985 -DeviceIDLength 4 -IDNumber 513 -ReuseMaxAddress 2046 -ProductID 1 -ObjectDefault 16383 "
              "-SegMax 20 -ComMax 4 -ROMSize 4096 -IC_REUSE_BIT 16 -ConfigValue 13848 -SystemConfigOrValue 0 "
              "-LibraryProtect 0 -Ircf 0 -DataRom 0 -DataRomStepRange 0 -DataRomAddr 0_0 -LibInforAddress 0");

    // The second chip has a library whose file name is spelled in a different case, and no linker
    // configuration file.
    ASSERT_TRUE(Chip.Load(TChipProperty::FilePath("Brant02")));
    Project.m_ChipType = "Brant02";
    QFile::remove(chip + "Brant02_FalxXX.CFG");
    ASSERT_TRUE(QFile::rename(chip + "runtimeCorvo_Brant02.lib", chip + "RuntimeCorvo_BRANT02.lib"));
    for (const TBuildVariant *variant : {&FileBuild, &BlankBuild}) {
        const QStringList linker = TToolOptions(Project, Chip, Ui, *variant).Linker();
        EXPECT_EQ(linker.value(1), "-C " + chip + "Brant02_FalxXX.CFG");
        EXPECT_EQ(linker.mid(10),
                  QStringList({demo + ".o", "-o " + demo + ".cds", chip + "RuntimeCorvo_BRANT02.lib"}));
    }
}

TEST_F(BuildEngine, BuildKeepsUserFilesNextToSources) {
    Project.m_Compiler = "C";
    AddSource("main.c", "void main(void) {}\n");
    AddSource("table.asm", ".include \"pins.equ\"\ntable: retlw PIN\n");
    Write("pins.equ", "PIN .equ 3\n");
    const QStringList mine{"main.s", "main.o", "main.p1", "Demo.map", "Demo.BIN", "rev1.lst", "a.txt"};
    for (const QString &name : mine)
        Write(name, "mine");
    const QStringList old{"_DeclFuncExportName_1.asm", "$_SourceFileDebug.dat", "machcode.fag"};
    for (const QString &name : old)
        Write(name);
    EXPECT_TRUE(Build()) << Host.Output.join('\n').toStdString();
    for (const QString &name : mine)
        EXPECT_EQ(Content(name), "mine") << name.toStdString();
    for (const QString &name : old)
        EXPECT_FALSE(QFile::exists(File(name))) << name.toStdString();
}

TEST_F(BuildEngine, BuildDeletesSymbolTablesOfRemovedSources) {
    AddSource("main.asm");
    for (const char *include : {"main.inc", "util.inc"}) {
        Project.AddFile(include);
        Write("DEBUGFILE/" + BareNameOf(include) + ".ram");
    }
    Replace("Library/CHIPLIB/Fennlink", "exit 0"); // a linker that writes no new tables
    EXPECT_FALSE(Build());
    EXPECT_TRUE(QFile::exists(File("DEBUGFILE/main.ram"))); // kept until the linker replaces it
    EXPECT_FALSE(QFile::exists(File("DEBUGFILE/util.ram")));
}

TEST_F(BuildEngine, BuildDoesNotWriteThroughLinksAndPipes) {
    QTemporaryDir elsewhere;
    const QString mine = elsewhere.filePath("mine"), product = File("DEBUGFILE/Demo.map");
    ASSERT_TRUE(WriteFile(mine, "mine"));
    AddSource("main.asm");
    QDir(Folder.path()).mkpath("DEBUGFILE");
    ASSERT_TRUE(QFile::link(mine, product) && QFile::link(elsewhere.filePath("new"), File("Demo.hex")));
    const QString pipe = File("DEBUGFILE/xxx.txt"); // would block the debugger, which writes this file
    ASSERT_EQ(::mkfifo(QFile::encodeName(pipe), 0600), 0);
    ASSERT_EQ(::mkdir(QFile::encodeName(File("DEBUGFILE/lost+found")), 0), 0); // must not stop the build
    EXPECT_TRUE(Build());
    EXPECT_GT(QFileInfo(product).size(), 0);
    EXPECT_FALSE(QFile::exists(pipe));
    QDir(File("DEBUGFILE")).removeRecursively();
    ASSERT_TRUE(QFile::link(elsewhere.path(), File("DEBUGFILE")));
    EXPECT_TRUE(Build());
    EXPECT_EQ(ReadFile(mine), QByteArray("mine"));
    EXPECT_EQ(QDir(elsewhere.path()).entryList(QDir::Files), QStringList("mine"));
}

// In a folder of another user, links cannot be deleted.
TEST_F(BuildEngine, BuildStopsBeforeItWritesThroughALink) {
    constexpr QFile::Permissions readOnly(0x5555); // for everybody
    AddSource("main.asm");
    const QString mine = Write("mine"), products = File("DEBUGFILE"), link = products + "/main.lst";
    ASSERT_TRUE(QDir().mkdir(products) && QFile::link(mine, link));
    for (const QString &folder : {Folder.path(), products})
        QFile::setPermissions(folder, readOnly);
    const int user = ::setfsuid(65534); // necessary because root may delete every file
    EXPECT_FALSE(Build());
    ::setfsuid(user);
    for (const QString &folder : {Folder.path(), products})
        QFile::setPermissions(folder, readOnly | QFile::WriteOwner);
    // The rest of the path is missing if the folder for temporary files is only accessible to root.
    EXPECT_TRUE(Host.Output.join('\n').startsWith("Error: cannot write " + products));
    EXPECT_EQ(Content("mine"), "; text\n");
}

TEST_F(BuildEngine, SpecialInstructionTableReplacesTheCommonOne) {
    const QString common = Home.filePath("Library/CHIPLIB/Corvo01.COE"),
                  special = Home.filePath("Library/CHIPLIB/Corvo01_ASM.coe");
    ASSERT_TRUE(QFile::rename(common, special));
    AddSource("main.asm");
    EXPECT_TRUE(Build());
    EXPECT_EQ(ReadFile(FindFile(common)), ReadFile(special));
    QFile::remove(FindFile(common));
    ASSERT_TRUE(WriteFile(common, "older"));
    EXPECT_TRUE(Build());
    EXPECT_EQ(ReadFile(common), ReadFile(special));
}

TEST_F(BuildEngine, FailedToolIsReported) {
    const QByteArray failing = "printf 'main.asm: Error: no luck\\n' > "
                               "\"$(sed -n 's/^-e \\(.*\\)\\r$/\\1/p' \"$2\")\"\n";
    const struct {
        const char *Tool;
        QByteArray Script;
        QString Reason; // a text that must appear in the output list or in a message
    } cases[] = {
        {"Library/CHIPLIB/Corvo01.COE", "", "Can not find *.COE file."},
        {"Library/CHIPLIB/Fennasm", "", "Can not find file Fennasm.exe."},
        {"Library/CHIPLIB/Fennasm", "kill -9 $$", "fail to compile asm source code.\n"},
        {"Library/CHIPLIB/Fennasm", "sleep 60", "fail to compile asm source code.\n"},
        {"Library/CHIPLIB/Fennasm", "exit 0", "Error: " + File("DEBUGFILE/main.o") + " was not written"},
        {"Library/CHIPLIB/Fennasm", "echo 'libold.so: not found'; exit 127", "libold.so: not found"},
        {"Library/CHIPLIB/Fennasm", failing, "main.asm: Error: no luck"},
        {"Library/CHIPLIB/Fennlink", "", "Can not find file Fennlink.exe."},
        {"Library/CHIPLIB/Fennlink", "kill -9 $$", "fail to link source code.\n"},
        {"Library/CHIPLIB/Fennlink", "yes | head -c 9000000",
         "LINK: Error: " + File("DEBUGFILE/Demo.cds") + " was not written"},
        {"Library/CHIPLIB/Fennlink",
         "printf '\\2\\0\\2\\0\\1\\0' > \"$(sed -n 's/^-o \\(.*\\)\\r$/\\1/p' \"$2\")\"\n",
         "LINK: Error: " + File("DEBUGFILE/Demo.cds") + " is incomplete"},
        {"generate", "", "Can not find file generate.exe."},
        {"generate", "kill -9 $$", "* fail to generate .obj/.MTP .otp/.hex files.\n"},
    };
    AddSource("main.asm");
    for (const auto &c : cases) {
        SCOPED_TRACE(c.Tool + c.Script.toStdString());
        ASSERT_TRUE(Build());
        Host.Messages.clear();
        Replace(c.Tool, c.Script);
        const QScopedValueRollback limit(Host.ToolTimeLimitMs);
        if (c.Script.startsWith("sleep")) Host.ToolTimeLimitMs = 200;
        EXPECT_FALSE(Build());
        EXPECT_TRUE((Host.Messages + Host.Output).contains(c.Reason))
            << (Host.Messages + Host.Output).join('\n').toStdString();
        EXPECT_GT(Result.Messages.Errors, 0);
        // The linking step deletes the old program when it begins.
        EXPECT_EQ(QFile::exists(File("DEBUGFILE/Demo.BIN")), !Host.Output.contains("Linking ..."));
        // The old image is kept until the new program has been linked.
        EXPECT_EQ(QFile::exists(File("Demo.hex")), QString(c.Tool) != "generate");
        QFile::remove(Home.filePath(c.Tool));
        QFile::link(PROGRAM_FOLDER "/" + QString(c.Tool), Home.filePath(c.Tool));
    }
}

TEST_F(BuildEngine, FailedGenerateDeletesImagesButKeepsProgram) {
    AddSource("main.asm");
    ASSERT_TRUE(Build());
    EXPECT_EQ(Result.CheckSum.size(), 4);
    Replace("generate", "printf 'Warning : x\\r\\n\\r\\n' > \"${1#-f }\" 2>/dev/null\nexit 252");
    EXPECT_TRUE(Build());
    EXPECT_EQ(Result.CheckSum, "");
    EXPECT_TRUE(Host.Output.contains("generate HEX_OPENERROR error ..."));
    for (const char *image : {"Demo.obj", "Demo.hex", "Demo.otp", "Demo.mtp"})
        EXPECT_FALSE(QFile::exists(File(image))) << image;
    EXPECT_EQ(QFileInfo(File("DEBUGFILE/Demo.BIN")).size(), 0x2000);
    Replace("Listwright", "");
    EXPECT_TRUE(Build());
    EXPECT_TRUE(Host.Output.contains("Missing Listwright!"));
}

TEST_F(BuildEngine, SourcesCanBeAnywhereButNotShareAnObject) {
    AddSource("parts/main.asm", "part: ret\n");
    AddSource("main.asm", "main: call part\n ret\n");
    QTemporaryDir elsewhere;
    ASSERT_TRUE(WriteFile(elsewhere.filePath("far.asm"), "far: goto nowhere\n"));
    Project.AddFile(elsewhere.filePath("far.asm"));
    EXPECT_FALSE(Build());
    EXPECT_TRUE(
        Host.Output.contains(elsewhere.filePath("far.asm") + "(1): Error: \"nowhere\" is not defined"))
        << Host.Output.join('\n').toStdString();
    ASSERT_TRUE(WriteFile(elsewhere.filePath("far.asm"), "far: ret\n"));
    EXPECT_TRUE(Build());
    EXPECT_TRUE(QFile::exists(File("DEBUGFILE/parts/main.lst1")) &&
                QFile::exists(File("DEBUGFILE/main.lst1")));

    Project.m_Compiler = "C";
    AddSource("main.c", "");
    EXPECT_FALSE(Build());
    EXPECT_EQ(Host.Output.last(), "Error: " + File("main.c") + " and " + File("main.asm") +
                                      " have the same object file. Please rename one of them.");
}

// A project from another operating system may spell the names of its files in a different case.
TEST_F(BuildEngine, BuildIgnoresLetterCaseOfFileNames) {
    Project.m_Compiler = "C";
    Write("Src/Main.c", "#include <pins.h>\n#include \"..\\inc\\Part.h\"\n"
                        "unsigned char n;\nvoid main(void) { n = PIN + PART; }\n");
    Write("Src/Table.ASM", "table: ret\n");
    Write("Inc/pins.h", "#define PIN 3\n");
    Write("Inc/part.h", "#define PART 4\n");
    Project.AddFile("src/main.c");
    Project.AddFile("SRC/table.asm");
    Project.AddPath("HeaderPath", "inc");
    EXPECT_TRUE(Build()) << Host.Output.join('\n').toStdString();

    // Simulates an assembler that spells the name of the object like the name of the source file on the disk.
    Replace("Library/CHIPLIB/Fennasm", "\"" PROGRAM_FOLDER "/Library/CHIPLIB/Fennasm\" \"$@\"\n"
                                       "cd DEBUGFILE/SRC && test -f table.o && mv table.o Table.o\n");
    EXPECT_TRUE(Build()) << Host.Output.join('\n').toStdString();
    Project.SetLibraryProject();
    EXPECT_TRUE(Build() && MakeProjectLibrary(Host, Project)) << Host.Output.join('\n').toStdString();
    Replace("Library/CHIPLIB/Fennasm", "exit 1");
    Project.m_CFiles.clear();
    ASSERT_TRUE(QFile::rename(File("DEBUGFILE/SRC/table.o"), File("DEBUGFILE/SRC/TABLE.O")));
    EXPECT_FALSE(Build()) << "the build has used an old object";
}

TEST_F(BuildEngine, ToolOutputIsShownBelowItsSource) {
    AddSource("main.asm");
    AddSource("sub.asm");
    Replace("Library/CHIPLIB/Fennasm", "echo \"no licence for $(sed -n 2p \"$2\" | tr -d '\\r')\"\n"
                                       "sed -n 2p \"$2\" | grep -q main\n");
    EXPECT_FALSE(Build());
    QStringList lines{"Compiling ..."};
    for (const QString name : {"main", "sub"})
        lines << name + ".asm"
              << "no licence for " + File(name + ".asm")
              << "Error: " + File("DEBUGFILE/" + name + ".o") + " was not written";
    EXPECT_EQ(Host.Output, lines << "2 Error(s), 0 Warning(s)");
}

TEST_F(BuildEngine, BuildDeletesVariablesOfEarlierProgram) {
    Project.m_Compiler = "C";
    AddSource("main.c", "int n;\nvoid main(void) {}\n");
    ASSERT_TRUE(Build()) << Host.Output.join('\n').toStdString();
    // Simulates a linker that spells the names of its files in a different case.
    ASSERT_TRUE(QFile::rename(File("DEBUGFILE/Demo.cfn"), File("DEBUGFILE/DEMO.CFN")));
    Project.m_CFiles.clear();
    AddSource("start.asm", "_main: ret\n");
    EXPECT_TRUE(Build()) << Host.Output.join('\n').toStdString();
    EXPECT_FALSE(QFile::exists(File("DEBUGFILE/DEMO.CFN")));
}

TEST_F(BuildEngine, ProjectCannotAddToolOptions) {
    const QString mine = Write("mine.o", "mine");
    AddSource("main.asm");
    Project.m_HeaderPath << "inc\n-e " + mine;
    EXPECT_FALSE(Build());
    EXPECT_EQ(Content("mine.o"), "mine");
    Project.m_AsmFiles << "-o " + mine;
    EXPECT_TRUE(TToolOptions(Project, Chip, Ui).Linker().contains("./-o " + mine));
}

TEST_F(BuildEngine, ProgramNeedsMainAndAllSymbolsButLibraryDoesNot) {
    Project.m_Compiler = "C";
    AddSource("part.c", "extern int ticks;\nint next(void) { return ++ticks; }\n");
    EXPECT_FALSE(Build());
    EXPECT_TRUE(Host.Output.contains(File("part.c") + "(2): Error: \"ticks\" is not defined"))
        << Host.Output.join('\n').toStdString();
    Project.SetLibraryProject();
    EXPECT_TRUE(Build()) << Host.Output.join('\n').toStdString();
    EXPECT_EQ(Result.Messages.Errors, 0);

    Project.m_ProjectType = "prj";
    AddSource("ticks.c", "int ticks;\nvoid x_main(void) {}\n");
    EXPECT_FALSE(Build());
    EXPECT_EQ(Host.Output.mid(Host.Output.size() - 2),
              QStringList({"LINK: Error: the program has no function \"main\"", "1 Error(s), 0 Warning(s)"}));
    AddSource("start.asm", "_main: call _next\n goto _main\n");
    EXPECT_TRUE(Build()) << Host.Output.join('\n').toStdString();
    Replace("Library/CHIPLIB/Fennlink", // a linker whose list of labels has another format
            "out=$(sed -n 's/^-o \\(.*\\)\\.cds\\r$/\\1/p' \"$2\")\n"
            "printf '\\0\\0\\1\\0\\0\\0' > \"$out.cds\"\nprintf 'main = 0010h\\r\\n' > \"$out.LBL\"\n");
    EXPECT_TRUE(Build()) << Host.Output.join('\n').toStdString();
}

TEST_F(BuildEngine, LibraryRefusesMembersWithSameName) {
    AddSource("a/util.asm", "one: ret\n");
    Project.SetLibraryProject();
    Project.AddFile("debugfile/A/UTIL.O"); // the object of util.asm, which is already a member
    ASSERT_TRUE(Build() && MakeProjectLibrary(Host, Project)) << Host.Output.join('\n').toStdString();
    const QByteArray library = Content("Demo.lib");

    auto isRefused = [&](const QString &other) {
        Write(other, "two: ret\n");
        Project.AddFile(other);
        const bool isBuilt = Build();
        Project.RemoveFile(other);
        return !isBuilt &&
               Host.Output.last() == "Error: " + File("a/util.asm") + " and " + File(other) +
                                         " have the same name in the library. Please rename one of them.";
    };
    EXPECT_TRUE(isRefused("b/Util.asm"));
    EXPECT_TRUE(isRefused("old/util.o"));

    const QStringList objects{File("DEBUGFILE/a/util.o"), File("old/util.o")};
    EXPECT_FALSE(TLibrarian(Host).CreateLibrary(LibraryOf(Project), objects));
    EXPECT_TRUE(Host.Output.contains("Error: " + objects.join(" and ") +
                                     " have the same name in the library. Please rename one of them."));
    EXPECT_EQ(Content("Demo.lib"), library);
}

TEST_F(BuildEngine, EmptyLibraryProjectIsRefused) {
    Project.SetLibraryProject();
    EXPECT_FALSE(Build());
    EXPECT_EQ(Host.Output.last(), "Warning : Assembly project has no asm file to compile!");
    Write("ready.o", "object");
    Project.AddFile("ready.o");
    EXPECT_TRUE(Build()) << Host.Output.join('\n').toStdString();
}

TEST_F(BuildEngine, ListLibraryRemovesLineEnds) {
    Replace("Library/CHIPLIB/Fennlib", "printf 'main.o\\r\\nsub.o\\r\\n'");
    EXPECT_EQ(TLibrarian(Host).ListLibrary(File("Demo.lib")), QStringList({"main.o", "sub.o"}));
}

TEST_F(BuildEngine, ToolGetsMoreTimeForManyFiles) {
    Replace("Library/CHIPLIB/Fennlib", "sleep 0.4");
    Host.ToolTimeLimitMs = 200;
    EXPECT_FALSE(TLibrarian(Host).DeleteMembers("Demo.lib", {"main.o"}));
    EXPECT_TRUE(TLibrarian(Host).DeleteMembers("Demo.lib", QStringList(2000, "main.o")));
}

// The root user can write to any file. To make writing fail for every user, the test creates folders with the
// names of the files.
TEST_F(BuildEngine, BuildStopsIfFileCannotBeWritten) {
    AddSource("main.asm");
    ASSERT_TRUE(Build());
    Host.CanSave = false;
    EXPECT_FALSE(Build());
    EXPECT_EQ(Host.Output, QStringList("The build was cancelled."));
    Host.CanSave = true;
    for (const char *file : {"DEBUGFILE/main.o", "DEBUGFILE/Demo.cds", "DEBUGFILE/Demo.BIN", "Demo.hex"}) {
        QFile::remove(File(file));
        ASSERT_TRUE(QDir().mkpath(File(file) + "/x"));
        EXPECT_FALSE(Build()) << file;
        EXPECT_EQ(Host.Output.last(), "Error: cannot write " + File(file));
        QDir(File(file)).removeRecursively();
    }
    qputenv("TMPDIR", "/dev/null");
    EXPECT_FALSE(Build());
    qunsetenv("TMPDIR");
    EXPECT_TRUE(Host.Output.last().startsWith("$$~cafiles~$$.txt open error! Error : "))
        << Host.Output.last().toStdString();
    EXPECT_EQ(Host.Messages, QStringList());
}

TEST_F(BuildEngine, SecondProgramMustFitIntoItsPartOfTheRom) {
    AddSource("main.asm");
    ASSERT_TRUE(Build());
    Project.m_ConfigValue = 0;
    Write("main.asm", "main: rte\n"); // an error in this file must not delete the last image
    EXPECT_FALSE(Build());
    EXPECT_TRUE(QFile::exists(File("Demo.hex")));
    Write("main.asm", ".org 2046\nmain: ret\n");
    _CfgNode field;
    field.Name = "REUSE";
    field.BitCount = 1;
    field.Options = {{"Second time program", 0}};
    Chip.Config->ConfigBits = {field};
    EXPECT_FALSE(Build());
    EXPECT_EQ(Host.Messages, QStringList("Build fail ! Code Size bigger than Reuse Max Address."));
    EXPECT_EQ(Host.Output.last(), "1 Error(s), 0 Warning(s)");
    EXPECT_EQ(QDir(Folder.path()).entryList({"Demo.*"}, QDir::Files), QStringList());
    Write("main.asm", ".org 2045\nmain: ret\n");
    EXPECT_TRUE(Build());
    Project.m_ConfigValue = 1;
    EXPECT_TRUE(Build());

    Chip.Config->SpecialCase1 = 10;
    EXPECT_FALSE(Build());
    EXPECT_EQ(Host.Output.value(0), "Compiling Fail...");
}

// Even an order of blank chips needs an image. This image contains the device ID, but no program.
TEST_F(BuildEngine, BlankImageIsBuiltForEachKindOfChip) {
    const QString target = File("blank.hex");
    for (const char *name : {"Corvo01", "Corvo07", "Brant02"}) {
        const QString checkSum = BuildBlankImage(Host, Ui, {name, 0xFFFF, true}, target);
        EXPECT_EQ(checkSum.size(), 4) << name << Host.Messages.join('\n').toStdString();
        THexFile image;
        image.Open(target);
        ASSERT_GT(image.Stream.size(), 0x1000);
        EXPECT_EQ(image.Stream.left(0x1000), QByteArray("\xFF\x3F").repeated(0x800)) << name;
    }
    EXPECT_EQ(Host.Messages, QStringList());
    EXPECT_FALSE(Host.Output.contains("Linking ..."));
}

TEST_F(BuildEngine, FailedBlankBuildLeavesNoImage) {
    Replace("otpmaker", "printf '%s' \"$1\" > \"$ZENTRA_HOME/options.txt\"\nexit 250\n");
    const struct {
        const char *Chip;
        int Config;
        bool IsFilled;
        const char *Options;
    } cases[] = {{"Corvo01", 0xFFFF, false,
                  "-ProductID 2049 -ObjectDefault 65535 -SegMax 20 -ComMax 4 -ROMSize "
                  "4096 -IC_REUSE_BIT 16 -ConfigValue 16383 "},
                 {"Brant02", 0xFFFF, true, "-ProductID 2306 -ObjectDefault 16383 "},
                 {"Brant02", 0, false, "-ProductID 2306 -ObjectDefault 0 "}};
    for (const auto &c : cases) {
        const QString target = Write("blank.hex", "of an earlier run");
        EXPECT_EQ(BuildBlankImage(Host, Ui, {c.Chip, c.Config, c.IsFilled}, target), "");
        EXPECT_TRUE(ReadFile(Home.filePath("options.txt")).value_or("").contains(c.Options))
            << ReadFile(Home.filePath("options.txt")).value_or("").toStdString();
        EXPECT_FALSE(QFileInfo::exists(target));
        EXPECT_EQ(Host.Messages.takeLast(), "*** fail to generate .obj/.MTP .otp/.hex files.\n");
    }
    EXPECT_EQ(BuildBlankImage(Host, Ui, {"Corvo99"}, Write("blank.hex")), "");
    EXPECT_EQ(Host.Messages, QStringList("Can Not Read Chip List Form File!"));
    EXPECT_EQ(Content("blank.hex"), "(none)");
}
