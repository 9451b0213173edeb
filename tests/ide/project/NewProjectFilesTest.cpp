#include "ide/project/NewProjectFiles.h"

#include "ide/chip/ChipProperty.h"
#include "ide/chip/UiProcess.h"
#include "ide/picc/PiccSearch.h"
#include "ide/project/NewProject.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "tests/ide/ProgramFolder.h"

#include <QDir>

namespace {

class NewProjectFiles : public ProgramFolderTest {
protected:
    int Add(const QString &chip, bool isAssembler, const QString &mainFile) {
        m_Project = {};
        if (m_IsLibrary) m_Project.SetLibraryProject();
        m_Project.m_ProjectFolder = Folder.path();
        m_Wanted.Chip = chip;
        m_Wanted.IsAssembler = isAssembler;
        m_Wanted.MainFile = mainFile;
        EXPECT_TRUE(m_Chip.Load(TChipProperty::FilePath(chip)));
        m_Chip.ChipName = "Other"; // the name in the description may differ from the chip list
        return AddNewProjectFiles(m_Project, m_Wanted, m_Chip, m_Ui, m_Compiler);
    }

    TProjectManager m_Project;
    TNewProject m_Wanted;
    TChipProperty m_Chip;
    TUiProcess m_Ui;
    TPiccSearch m_Compiler;
    bool m_IsLibrary = false;
};

TEST_F(NewProjectFiles, AssemblerProjectGetsIncludeFileAndMainFile) {
    ASSERT_EQ(Add("Corvo01", true, "START.ASM"), txNone);
    const QByteArray text = Content("start.asm");
    EXPECT_TRUE(text.startsWith(".include \"Corvo01.inc\"\r\n;----")) << text.constData();
    EXPECT_FALSE(text.contains("Notification"));
    EXPECT_EQ(text.count('\n'), text.count("\r\n"));
    EXPECT_EQ(Content("Corvo01.inc"), ReadFile(Home.filePath("Include/Corvo01.inc")));
    EXPECT_EQ(m_Project.m_Compiler, "ASM");
    EXPECT_EQ(m_Project.m_AsmFiles, QStringList("start.asm"));
    EXPECT_EQ(m_Project.m_IncludeFiles, QStringList("Corvo01.inc"));
    EXPECT_EQ(m_Project.m_MainFile, "start.asm");

    ASSERT_EQ(Add("Brant02", true, "brant.asm"), txNone);
    EXPECT_TRUE(Content("brant.asm").contains("; RP1 have to keep zero (RP1=0)\r\n"));
    EXPECT_FALSE(Content("brant.asm").contains("PCLATH"));

    ASSERT_EQ(Add("Corvo07", true, "x.asm"), txNone); // the chip's description does not name an include file
    EXPECT_EQ(m_Project.m_IncludeFiles, QStringList("$_Velmor_Corvo07_$.inc"));
}

TEST_F(NewProjectFiles, ChipsOfOtherBrandsGetTheLinesOfTheMappedChip) {
    const struct {
        const char *Own, *Line;
        int Count;
    } cases[] = {{"corvo21", ".ORG 7FCH\r\n", 1},
                 {"Brant09", "; PCLATH.4 have to keep zero (0x0A.4=0)\r\n", 1},
                 {"Brant03", "have to keep zero", 2},
                 {"Jolo02", "have to keep zero", 4}};
    for (auto &[own, line, count] : cases) {
        m_Ui.ChipMap["Corvo01"] = own;
        QFile::remove(File("main.asm"));
        ASSERT_EQ(Add("Corvo01", true, "main.asm"), txNone);
        EXPECT_EQ(Content("main.asm").count(line), count) << own;
    }
}

TEST_F(NewProjectFiles, ExistingMainFileIsNotChanged) {
    Write("Main.asm", "mine");
    ASSERT_EQ(Add("Corvo01", true, "main.asm"), txNone);
    EXPECT_EQ(Content("Main.asm"), "mine");
    EXPECT_EQ(m_Project.m_AsmFiles, QStringList("Main.asm"));

    ASSERT_EQ(Add("Corvo01", true, File("Other/New.asm")), txNone);
    EXPECT_EQ(m_Project.m_AsmFiles, QStringList("Other/new.asm"));

    m_Wanted.InsertMainFile = false;
    ASSERT_EQ(Add("Corvo01", true, "none.asm"), txNone);
    EXPECT_TRUE(m_Project.m_AsmFiles.isEmpty() && m_Project.m_IncludeFiles.isEmpty());
}

TEST_F(NewProjectFiles, CProjectGetsSelectedInterruptFunctions) {
    m_Wanted.Interrupts = {{"TM0", "Timer 0", 4, 0, "Tick", true, 1}, {"INT", "Pin", 8, 0, "Pin", false, 0}};
    ASSERT_EQ(Add("Corvo01", false, "main.c"), txNone);
    EXPECT_EQ(
        Content("main.c").replace("\r\n", "\n"),
        "#include \"Velmor_Corvo01.h\"\n\n\n"
        "// Function prototype of asm codes\nvoid ISR_SaveData_5(void);\nvoid ISR_RestoreData_5(void);\n"
        "//--------------------------------------\n// Timer 0 //\nvoid interrupt Tick(void)@0x04\n{\n"
        "\t ISR_SaveData_5();     // Save operation data\n\t // [TODO] write interrupt function here\n\n"
        "\t ISR_RestoreData_5();  // restore operation data\n}\n"
        "//--------------------------------------\n//main function\nvoid main(void)\n{\n}\n"
        "//--------------------------------------\n");
    EXPECT_EQ(m_Project.m_CFiles, QStringList("main.c"));
    EXPECT_EQ(m_Project.m_HeaderFiles, QStringList("Velmor_Corvo01.h"));
    EXPECT_EQ(m_Project.m_Compiler + m_Project.m_MainFile, "CNULL");
}

TEST_F(NewProjectFiles, BankedChipsUseTheExternalCompiler) {
    ASSERT_EQ(Add("Brant02", false, "main.c"), txNone);
    EXPECT_EQ(m_Project.m_Compiler, "PICC");
    EXPECT_TRUE(
        Content("main.c").startsWith("#include <htc.h>\r\n\r\nconst unsigned int szTemp @0x0FFE=0;//Don't"));

    // If the compiler has its own header for the chip, the project uses that header.
    ASSERT_TRUE(QDir(Home.path()).mkpath("picc/include"));
    m_Compiler.m_PiccIncludeList << Home.filePath("picc/include");
    EXPECT_EQ(Add("Brant02", false, "main.c"), txNone);
    ASSERT_TRUE(WriteFile(Home.filePath("picc/include/Velmor_Brant02.h"), "theirs"));
    const QByteArray own = Content("Velmor_Brant02.h");
    for (const int answer : {mrNo, mrYes}) { // another project may need the existing header
        Dialogs.Answer("Over Write Exist File?", answer);
        EXPECT_EQ(Add("Brant02", false, "main.c"), txNone);
        EXPECT_EQ(Content("Velmor_Brant02.h"), answer == mrYes ? "theirs" : own);
    }
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(NewProjectFiles, EarlyReturnKeyDoesNotReplaceHeader) {
    ASSERT_EQ(Add("Corvo01", true, "main.asm"), txNone);
    ASSERT_TRUE(WriteFile(m_Project.AbsolutePath("Corvo01.inc"), "mine"));
    struct : TDialogs {
        int ShowMessageBox(const TMessageBox &box) override { return box.KeyHint.isEmpty() ? mrYes : mrNo; }
    } earlyReturnKey;
    TDialogs *script = TDialogs::Install(&earlyReturnKey);
    EXPECT_EQ(Add("Corvo01", true, "main.asm"), txNone);
    TDialogs::Install(script);
    EXPECT_EQ(Content("Corvo01.inc"), "mine");
}

TEST_F(NewProjectFiles, LibraryGetsNoMainFunction) {
    m_IsLibrary = true;
    ASSERT_EQ(Add("Brant02", true, "a.asm"), txNone);
    EXPECT_FALSE(Content("a.asm").contains("RP0"));
    m_Compiler.m_PiccIncludeList << "/nowhere";
    ASSERT_EQ(Add("Brant02", false, "a.c"), txNone);
    EXPECT_EQ(Content("a.c"), "#include \"Velmor_Brant02.h\"\r\n\r\n");
}

TEST_F(NewProjectFiles, MissingOrUnwritableFilesAreReported) {
    QFile::remove(Home.filePath("Include"));
    EXPECT_EQ(Add("Corvo01", true, "main.asm"), txNoHeaderFile);
    ASSERT_TRUE(QDir(Home.path()).mkpath("Include"));
    ASSERT_TRUE(WriteFile(Home.filePath("Include/Corvo01.inc"), ""));
    EXPECT_EQ(Add("Corvo01", true, "main.asm"), txNoAsmFile);
    ASSERT_TRUE(WriteFile(Home.filePath("Include/main.asm"), ""));
    EXPECT_EQ(Add("Corvo01", true, "Corvo01.inc/main.asm"), txCannotOpenFile);
    EXPECT_TRUE(m_Project.m_AsmFiles.isEmpty());
}

} // namespace
