#include "pixmira/Pixmira.h"
#include "tests/ide/SampleProjectTest.h"

#include <QDialog>
#include <QTest>
#include <QWindow>

#include <csignal>

namespace {

TProgramWindow Editor() { return TProgramWindow::Find({}, "LCD Editor"); }

// The IDE in this process, and the real Pixmira as a separate program.
class PixmiraProgram : public SampleProjectTest {
protected:
    PixmiraProgram() {
        QFile::link(PROGRAM_FOLDER "/Segmira", Home.filePath("Segmira"));
        Window->MainMenu_ViewLCDEditor->setChecked(true);
    }
    ~PixmiraProgram() override {
        for (int program : Running())
            ::kill(program, SIGKILL);
    }

    // Returns the process IDs of the Pixmira instances that this test has started. Their environment contains
    // the path of the test's folder.
    QList<int> Running() const {
        QList<int> programs;
        for (const QString &process : QDir("/proc").entryList(QDir::Dirs))
            if (QFile::symLinkTarget("/proc/" + process + "/exe").endsWith("/Segmira/Pixmira") &&
                ReadFile("/proc/" + process + "/environ").value_or("").contains(Home.path().toUtf8()))
                programs << process.toInt();
        return programs;
    }
    static bool WaitForStart() {
        if (!QTest::qWaitFor([] { return Editor().IsValid(); }, 30000)) return false;
        QTest::qWait(200); // gives the IDE time to find the window, too
        return Editor().Send(ProgramMessage::User);
    }
    bool WaitForExit() const {
        return QTest::qWaitFor([this] { return Running().isEmpty(); }, 30000);
    }

    TProgramWindowServer m_Ide{"TApplication", "ZentraIDE", [](unsigned, auto, auto &) {}};
};

TEST_F(PixmiraProgram, StartsOnceAndAgainAfterCrash) {
    OpenSample("DeskClock");
    Window->MainMenu_ViewLCDEditor->trigger(); // Pixmira is still starting
    Window->MainMenu_ViewLCDEditor->trigger();
    ASSERT_TRUE(WaitForStart());
    const QList<int> first = Running();
    ASSERT_EQ(first.size(), 1);

    ::kill(first[0], SIGKILL);
    ASSERT_TRUE(WaitForExit());
    Window->MainMenu_BuildBuild->trigger();
    Window->MainMenu_DebugStepOver->trigger();
    EXPECT_EQ(TargetState.LastCommand, dsStepOver);
    Window->MainMenu_ViewLCDEditor->setChecked(false);
    Window->MainMenu_ViewLCDEditor->trigger();
    ASSERT_TRUE(WaitForStart());

    Dialogs.Answer("Save Before You Close", mrNo);
    OpenSample("RunningLight"); // this project has no panel, so Pixmira is not started again
    EXPECT_TRUE(WaitForExit());
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

// Pixmira stays on top of all windows, so it would cover the open dialog.
TEST_F(SampleProjectTest, PixmiraAppearsAfterOpenDialogIsClosed) {
    QDir().mkdir(Home.filePath("Segmira"));
    QFile::link("/bin/true", Home.filePath("Segmira/Pixmira"));
    Window->MainMenu_ViewLCDEditor->setChecked(true);
    OpenSample("DeskClock");
    QDialog question;
    question.setModal(true);
    question.show();
    bool hasMessage = false;
    TProgramWindowServer editor("TSegmiraForm", LcdEditorTitle,
                                [&](auto, auto, auto &) { hasMessage = true; });
    EXPECT_FALSE(QTest::qWaitFor([&] { return hasMessage; }, 1000));
    question.close();
    EXPECT_TRUE(QTest::qWaitFor([&] { return hasMessage; }));
}

TEST_F(SampleProjectTest, DialogsStayInFrontOfClosingPixmira) {
    TProgramWindowServer editor("TSegmiraForm", "LCD Editor, closing", [](unsigned, auto, auto &) {});
    QDialog question;
    question.setModal(true);
    question.show();
    EXPECT_TRUE(question.windowHandle()->flags() & Qt::WindowStaysOnTopHint);
}

// Checks the messages that the IDE sends to a running Pixmira.
TEST_F(SampleProjectTest, PauseKeepsLitSegmentsVisible) {
    QList<unsigned> messages;
    TProgramWindowServer editor("TSegmiraForm", "LCD Editor",
                                [&](unsigned message, auto, auto &) { messages << message; });
    const auto receives = [&](const QList<unsigned> &last) {
        return QTest::qWaitFor([&] { return messages.mid(messages.size() - last.size()) == last; });
    };
    Window->MainMenu_ViewLCDEditor->setChecked(true);
    OpenSample("DeskClock");
    Window->MainMenu_BuildBuild->trigger();
    Window->MainMenu_DebugStepOver->trigger();
    EXPECT_TRUE(receives({LcdMessage::StartDebug, LcdMessage::Memory}));
    Window->MainMenu_DebugPause->trigger();
    EXPECT_TRUE(receives({LcdMessage::Memory, LcdMessage::EndDebug}));

    Window->MainMenu_ViewLCDEditor->trigger();
    EXPECT_TRUE(receives({ProgramMessage::Hide}));
    Window->MainMenu_ViewLCDEditor->trigger(); // sends the current state again
    EXPECT_TRUE(receives(
        {ProgramMessage::Restore, LcdMessage::StartDebug, LcdMessage::Memory, LcdMessage::EndDebug}));
}

} // namespace
