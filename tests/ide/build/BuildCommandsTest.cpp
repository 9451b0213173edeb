#include "ide/editor/Editor.h"
#include "tests/ide/SampleProjectTest.h"

#include <QTest>

class BuildCommands : public SampleProjectTest {};

TEST_F(BuildCommands, EverySampleProjectBuilds) {
    const struct {
        const char *Name, *Sources, *CodeSize, *CheckSum;
    } samples[] = {{"DigitCounter", "main.asm segments.asm", "28 Word(s) = 1Ch", "2BCB"},
                   {"ReactionTimer", "main.asm", "35 Word(s) = 23h", "C85F"},
                   {"RunningLight", "main.asm", "15 Word(s) = Fh", "14A1"}};
    for (const auto &sample : samples) {
        SCOPED_TRACE(sample.Name);
        OpenSample(sample.Name);
        Window->MainMenu_BuildBuild->trigger();
        const QString none = "0 Error(s), 0 Warning(s)";
        EXPECT_EQ(Output(), QStringList("Compiling ...") + QString(sample.Sources).split(' ') +
                                QStringList({none, "Linking ...", "LINK: Assignment the start address 0x0000",
                                             none, "* Generating .OBJ/.MTP .OTP/.HEX file ...", "Done ...",
                                             QString("Code Size = %1 Word(s)").arg(sample.CodeSize),
                                             QString("Check Sum = ") + sample.CheckSum}));
        for (const char *file : {".hex", ".obj", ".rom"})
            EXPECT_TRUE(QFileInfo::exists(File(sample.Name + QString(file)))) << file;
        EXPECT_EQ(QFileInfo(File(QString("DEBUGFILE/%1.BIN").arg(sample.Name))).size(), 0x2000);
        EXPECT_EQ(Window->m_nBuildErrorCount, 0);
        EXPECT_EQ(DebugState, dsStopped); // all of them use the simulator
        Window->CloseProjectWithoutSave();
    }
    EXPECT_EQ(Dialogs.Said, QStringList());
}
