#include "ide/chip/ChipProperty.h"
#include "ide/editor/Editor.h"
#include "tests/SampleProgram.h"
#include "tests/ide/IdeTest.h"

#include <QElapsedTimer>
#include <QTest>

namespace {

// The window with a sample project that has been built and loaded into the simulator.
class DebugWindow : public IdeTest {
protected:
    void OpenAndLoad(const std::string &project, const std::string &chip = "Corvo01") {
        Program = std::make_unique<TSampleProgram>(project, chip);
        Window->show();
        ASSERT_TRUE(Window->NewOrOpenProject(true, ProjectFile(), {}, {}, {}));
        Load();
    }
    QString ProjectFile() const {
        return QDir(QString::fromStdString(Program->Folder())).entryInfoList({"*.prj"})[0].filePath();
    }
    void Load() {
        Window->m_pDebuggerManager->LoadDebugFiles();
        Window->m_nCodeSize = 0x100;
        Window->SimulDeviceReset();
        Window->BuildAndDownloadToSimulator();
    }

    // The source line where the program stands.
    QString Here() {
        QString file;
        const int address = Window->GetTarget().GetRegisterState().PC;
        const int line = Window->m_pDebuggerManager->GetSCDObject().GetLineOfAddress(address, file);
        const QString text = QString::fromUtf8(ReadFile(file).value_or("")).split('\n').value(line - 1);
        return text.section(';', 0, 0).simplified();
    }
    void PutCaret(const QString &text) {
        TEditor &editor = *Window->GetEditor();
        editor.GotoLine(editor.Text().left(editor.Text().indexOf(text)).count('\n') + 1);
    }
    // The user acts while the program runs.
    static void DuringRun(const std::function<void()> &act) {
        QTimer::singleShot(30, qApp, [=] {
            EXPECT_TRUE(GoRunning);
            act();
        });
    }

    std::unique_ptr<TSampleProgram> Program;
};

} // namespace

TEST_F(DebugWindow, Steps) {
    OpenAndLoad("DigitCounter");
    EXPECT_EQ(Here(), "clrf digit");
    PutCaret("call    segments");
    Window->MainMenu_DebugRunToCursor->trigger();
    EXPECT_EQ(Here(), "call segments");
    Window->MainMenu_DebugStepOver->trigger();
    EXPECT_EQ(Here(), "movwf PBD");
    Window->MainMenu_DebugSingleStep->trigger();
    Window->MainMenu_DebugSingleStep->trigger();
    EXPECT_EQ(Here(), "incfsz total,F");
    Window->MainMenu_DebugStepOut->trigger();
    EXPECT_EQ(Here(), "goto show");
    SavePicture(*Window, "Steps");

    DuringRun([&] { Window->MainMenu_DebugPause->trigger(); });
    Window->MainMenu_DebugGo->trigger();
    EXPECT_EQ(DebugState, dsPause);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}
