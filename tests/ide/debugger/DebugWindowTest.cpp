#include "ide/editor/Editor.h"
#include "tests/ide/SampleProjectTest.h"

#include <QElapsedTimer>
#include <QTest>

namespace {

// A user who debugs a sample project on the simulator.
class DebugWindow : public SampleProjectTest {
protected:
    static constexpr const char *MustBuild = "Must Be Rebuild";

    void OpenAndBuild(const QString &project) {
        OpenSample(project);
        Window->MainMenu_BuildBuild->trigger();
        ASSERT_FALSE(Window->m_bRebuildRequired);
    }

    // The source line where the program stands, without its comment.
    QString Here() {
        QString file;
        const int address = Window->GetTarget().GetRegisterState().PC;
        const int line = Window->m_pDebuggerManager->GetSCDObject().GetLineOfAddress(address, file);
        const QString text = QString::fromUtf8(ReadFile(file).value_or("")).split('\n').value(line - 1);
        return text.section(';', 0, 0).simplified();
    }
    int Register(int address) {
        return uint8_t(Window->GetTarget().ReadMemory(TMemorySpace::FPlane)[address]);
    }
    int LineOf(const QString &text) {
        const QString source = Window->GetEditor()->Text();
        return source.left(source.indexOf(text)).count('\n') + 1;
    }
    void Type(const QString &text) {
        Window->GetEditor()->insert(text);
        EXPECT_TRUE(Window->GetEditor()->IsModified());
    }

    // The user lets the program run, acts meanwhile, and sees what comes of it.
    void Run(QAction *command, const std::function<void()> &act) {
        QTimer::singleShot(30, qApp, [=] {
            EXPECT_TRUE(GoRunning);
            act();
        });
        command->trigger();
        EXPECT_FALSE(GoRunning);
        QCoreApplication::processEvents();
    }
    void ExpectAllSaid() {
        EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
    }
};

} // namespace

TEST_F(DebugWindow, GoNeverRunsAnOldProgramUnasked) {
    OpenAndBuild("RunningLight");
    auto &w = *Window;
    const auto run = [&](const std::function<void()> &act) { Run(w.MainMenu_DebugGo, act); };
    const auto switchTarget = [&] { w.UseSoftwareEmulator->trigger(); };
    const struct {
        const char *What;
        std::function<void()> Act;
        bool Asks; // else there is nothing to ask: the program is built after a word
    } cases[] = {
        {"an edit", [&] { Type("; edited\n"); }, true},
        {"a save", [&] { Type("; saved\n"), w.MainMenu_FileSave->trigger(); }, true},
        {"a save during a run",
         [&] {
             Dialogs.Answer("must pause the debug process", mrOk);
             Dialogs.Answer(MustBuild, mrNo);
             run([&] { Type("; saved\n"), w.MainMenu_FileSave->trigger(); });
         },
         true},
        {"another main file during a run",
         [&] {
             run([&] {
                 MarkProgramOutOfDate();
                 w.EndRun([] {});
             });
         },
         true},
        {"a failed build",
         [&] {
             const QString good = w.GetEditor()->Text();
             Type("nonsense\n");
             w.MainMenu_BuildBuild->trigger();
             EXPECT_GT(w.m_nBuildErrorCount, 0);
             w.GetEditor()->SetText(good);
         },
         true},
        {"the board and back", [&] { switchTarget(), switchTarget(); }, false},
        {"the project opened again", [&] { ASSERT_TRUE(w.NewOrOpenProject(true, File("RunningLight.prj"), {}, {}, {})); },
         false},
    };
    for (const auto &[what, act, asks] : cases) {
        SCOPED_TRACE(what);
        act();
        const QStringList before = Output();
        if (asks) {
            Dialogs.Answer(MustBuild, mrCancel);
            w.MainMenu_DebugSingleStep->trigger();
        }
        Dialogs.Answer(MustBuild, asks ? mrYes : mrOk);
        run([&] {
            EXPECT_EQ(w.m_nBuildErrorCount, 0);
            w.MainMenu_DebugPause->trigger();
        });
        run([&] { w.MainMenu_DebugPause->trigger(); }); // without a word
        ExpectAllSaid();
    }
}
