#include "ide/picc/ToolRuns.h"
#include "ide/build/RunProcess.h"
#include "ide/project/BuildPaths.h"
#include "platform/Files.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"
#include "tests/ide/build/QuietBuildHost.h"

#include <QFile>
#include <QTemporaryDir>

namespace {

// Creates a program folder with a tool that writes its arguments to a file, one per line.
class ToolRuns : public testing::Test {
protected:
    void SetUp() override {
        qputenv("ZENTRA_HOME", m_Folder.path().toUtf8());
        QString tool = m_Folder.filePath("Generate");
        ASSERT_TRUE(WriteFile(tool,
                              "#!/bin/sh\nprintf '%s\\n' \"$@\" > \"$ZENTRA_HOME/said\"\n"
                              "case \"$1\" in fail) exit 253;; hang) sleep 60;; die) kill -9 $$;; esac\n"));
        QFile::setPermissions(tool, QFile::ReadOwner | QFile::ExeOwner);
    }
    void TearDown() override { qunsetenv("ZENTRA_HOME"); }
    QByteArray Arguments() const { return ReadFile(m_Folder.filePath("said")).value_or(QByteArray()); }

    QTemporaryDir m_Folder;
    TScriptedDialogs m_Dialogs;
    TQuietBuildHost m_Host;
    quint32 m_ExitCode = 77;
};

TEST_F(ToolRuns, RunProcessReportsHowToolEnded) {
    EXPECT_TRUE(RunProcess(m_Host, "generate.exe", {"-f \"a b\" $HOME"}, m_ExitCode));
    EXPECT_EQ(m_ExitCode, 0u);
    EXPECT_EQ(Arguments(), "-f \"a b\" $HOME\n");
    EXPECT_TRUE(RunProcess(m_Host, m_Folder.filePath("generate.exe"), {"fail", "x"}, m_ExitCode));
    EXPECT_EQ(int(m_ExitCode), -3);
    EXPECT_EQ(m_Host.Messages, QStringList());

    EXPECT_FALSE(RunProcess(m_Host, "generate.exe", {"die"}, m_ExitCode));
    EXPECT_FALSE(RunProcess(m_Host, "", {}, m_ExitCode));
    EXPECT_FALSE(RunProcess(m_Host, "fenncc.exe", {}, m_ExitCode));
    EXPECT_EQ(m_Host.Messages, QStringList({"generate.exe has crashed.", "Execute File Name Length == 0",
                                            "Error on CreateProcess()"}));
    EXPECT_FALSE(RunProcess(m_Host, "generate.exe", {"hang"}, m_ExitCode, {}, 200));
    EXPECT_GT(m_Host.WaitCount, 3);
    EXPECT_EQ(m_Dialogs.Said,
              QStringList("Error !! process will be terminated, when it execution time is too long.\n"));
}

TEST_F(ToolRuns, RunToolThroughCmdSplitsArguments) {
    EXPECT_EQ(RunToolThroughCmd("generate.exe", "\"@/a b/c.txt\" -x;`id`", 5000), 0);
    EXPECT_EQ(Arguments(), "@/a b/c.txt\n-x;`id`\n");
    EXPECT_EQ(RunToolThroughCmd("generate.exe", "fail", 5000), 0);
    EXPECT_EQ(RunToolThroughCmd("picc.exe", "", 5000), 1);
    EXPECT_EQ(RunToolThroughCmd("generate.exe", "hang", 200), 2);
}

TEST(BuildPaths, AreDerivedFromTheSource) {
    EXPECT_EQ(GetDebugFilePath("C:/p/src/a.c"), "C:/p/src/DEBUGFILE/a.c");
    EXPECT_EQ(StripFileDirectory("\\\\srv\\share\\a.c"), "a.c");
    EXPECT_EQ(StripFileDirectory("src/a.c"), "src/a.c");
    EXPECT_EQ(ReplaceFileExtension("x.tar.gz", ".o"), "x.tar.o");
    EXPECT_EQ(OutputStem("/p", "src\\a.c"), "/p/DEBUGFILE/src/a");
    for (const char *elsewhere : {"..\\q\\a.c", "x\\..\\..\\..\\q\\a.c", "/q/a.c"})
        EXPECT_EQ(OutputStem("/p", elsewhere), "/p/DEBUGFILE/a");
    EXPECT_TRUE(IsFileInProjectFolder("C:\\P\\A.C", "c:/p"));
    EXPECT_TRUE(IsFileInProjectFolder("sub/a.c", "c:/p"));
    EXPECT_FALSE(IsFileInProjectFolder("C:/p/sub/a.c", "c:/p"));
    EXPECT_FALSE(IsFileInProjectFolder("a.c", ""));
}

} // namespace
