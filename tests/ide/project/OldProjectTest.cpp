#include "ide/project/OldProject.h"

#include "ide/chip/UiProcess.h"
#include "ide/project/ChipList.h"
#include "ide/project/ProjectManager.h"
#include "tests/ide/ProgramFolder.h"

#include <QDir>

namespace {

class OldProject : public ProgramFolderTest {
protected:
    TConversion Convert() { return ConvertOldProject(File("Old.prj"), {}, m_Chips); }
    TChipList m_Chips;
};

TEST_F(OldProject, IsRecognizedByItsFirstLine) {
    const std::pair<const char *, bool> cases[] = {{"\r\n\nPROJECT MANAGER\r\n", true},
                                                   {"PROJECT MANAGER \n", false},
                                                   {"project manager\n", false},
                                                   {"x\nPROJECT MANAGER\n", false},
                                                   {"", false}};
    for (auto &[content, expected] : cases) {
        Write("Old.prj", content);
        EXPECT_EQ(IsOldFormatProjectFile(File("Old.prj")), expected) << content;
    }
    EXPECT_FALSE(IsOldFormatProjectFile(File("none.prj")));
}

TEST_F(OldProject, IsConvertedToTheCurrentFormat) {
    for (const char *name : {"first.ASM", "Main.asm", "sub/b.asm", "a.inc"})
        Write(name, "");
    const QByteArray old =
        "PROJECT MANAGER\r\n\r\nIC = Brant02-board\r\n"
        "D:\\old\\first.ASM\r\nD:\\old\\sub\\b.asm\r\n^main.asm\r\nmissing.asm\r\nsub\r\nMain.asm\r\n" +
        File("a.inc").toUtf8() + "\r\n";
    Write("Old.prj", old);
    ASSERT_EQ(Convert(), TConversion::Done);
    EXPECT_EQ(Content("Old_lumra.prj"), old);

    TProjectManager project;
    ASSERT_TRUE(project.LoadFromFile(File("Old.prj")));
    EXPECT_EQ(project.m_Version + project.m_Compiler + project.m_ChipType, "Ver C 1.0ASMBrant02");
    EXPECT_EQ(project.m_ChipSize, 4096);
    EXPECT_EQ(project.m_ChipCategory, "Brant");
    EXPECT_EQ(project.m_AsmFiles, QStringList({"first.ASM", "Main.asm", "sub/b.asm"}));
    EXPECT_EQ(project.m_IncludeFiles, QStringList("a.inc"));
    EXPECT_EQ(project.m_OpenedFile, QStringList("Main.asm"));
    EXPECT_EQ(project.m_MainFile, "sub/b.asm");
    EXPECT_EQ(project.m_LCDVesion, "v20"); // because there are no LCD files
    EXPECT_TRUE(Dialogs.Said.isEmpty());
}

TEST_F(OldProject, IsNotChangedIfTheConversionFails) {
    for (const char *old : {"PROJECT MANAGER\nCorvo99\n", "PROJECT MANAGER\n", "Corvo01\n"}) {
        Write("Old.prj", old);
        EXPECT_EQ(Convert(), TConversion::Unsupported);
        EXPECT_EQ(Content("Old.prj"), old);
        EXPECT_EQ(Content("Old_lumra.prj"), "(none)");
    }
    const std::string longest = std::string(251, 'x') + ".prj"; // the name of the copy would be too long
    Write(longest.c_str(), "PROJECT MANAGER\nCorvo01\n");
    EXPECT_EQ(ConvertOldProject(File(longest.c_str()), {}, m_Chips), TConversion::NotWritten);
    EXPECT_EQ(Content(longest.c_str()), "PROJECT MANAGER\nCorvo01\n");
}

TEST_F(OldProject, CopyReplacesNoOtherFile) {
    Write("Old.prj", "PROJECT MANAGER\nCorvo01\n");
    Write("Old_lumra.prj", "notes");
    ASSERT_TRUE(QFile::link(File("elsewhere"), File("Old_lumra2.prj")));
    EXPECT_EQ(Convert(), TConversion::Done);
    EXPECT_EQ(Content("Old_lumra.prj"), "notes");
    EXPECT_EQ(Content("elsewhere"), "(none)");
    EXPECT_EQ(Content("Old_lumra3.prj"), "PROJECT MANAGER\nCorvo01\n");
}

} // namespace
