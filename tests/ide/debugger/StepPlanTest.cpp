#include "ide/debugger/StepPlan.h"

#include "ide/debugger/DebuggerManager.h"
#include "ide/project/ProjectManager.h"
#include "tests/ide/DebugSession.h"

#include <QDir>
#include <QTemporaryDir>

// The program, starting at address 0. The last two instructions, at addresses 8 and 9, have no source file.
static const QStringList Program{"CALL 0x4", "MOVLW 0x1", "CALL 0x8", "GOTO 0x0", "NOP",
                                 "RET",      "NOP",       "NOP",      "CALL 0x4", "RET"};

namespace {

// A chip on which an interrupt occurs during each single step. The interrupt routine begins at address 6.
class TInterruptedChip : public TTarget {
public:
    SimRegisterState State;
    SimRegisterState GetRegisterState() override { return State; }
    QByteArray ReadMemory(TMemorySpace) override { return {}; }
    void WriteMemory(TMemorySpace, int, uint8_t) override {}
    void Halt() override {}

private:
    void RunInstruction() override {
        State.Stack[0] = State.PC + 1;
        State.PC = 6;
    }
    void RunToStop(const std::vector<uint32_t> &stops, std::optional<int> returnCount) override {
        EXPECT_EQ(returnCount, 1);
        State.Stack[0] = 0;
        State.PC = stops.at(0);
    }
};

class TInterruptedSession : public TDebugSession {
public:
    using TDebugSession::TDebugSession;
    TInterruptedChip Target;

private:
    TTarget &GetTarget() override { return Target; }
};

} // namespace

TEST(StepPlan, StepReachesNextLineWithSource) {
    QTemporaryDir folder;
    const QString source = folder.filePath("main.asm");
    QString listing, lines = "main 0003 " + source + "\nASM FILE 1 {\n" + source + "\n";
    for (int i = 0; i < Program.size(); ++i) {
        listing += QString::asprintf("%06X: 0000  ", i) + Program[i] + "\n";
        if (i < 8) lines += QString("0 %1 %2 %2\n").arg(i + 1).arg(i);
    }
    ASSERT_TRUE(QDir(folder.path()).mkdir("DEBUGFILE"));
    ASSERT_TRUE(WriteFile(source, "") && WriteFile(folder.filePath("DEBUGFILE/P.dlst"), listing.toUtf8()) &&
                WriteFile(folder.filePath("DEBUGFILE/P.scd"), (lines + "}\n").toUtf8()));
    TProjectManager project;
    project.m_ProjectFolder = folder.path();
    project.m_ProjectName = "P.prj";
    TDebugSession session("DigitCounter", "Corvo01");
    TSimulator lookAhead(session);
    TDebuggerManager debugger(session, lookAhead, project, session.Chip, "Corvo01");
    debugger.LoadDebugFiles();

    enum TCommand { Into, Over, Out };
    const struct {
        TCommand Command;
        int Address;
        std::vector<int16_t> Stack;
        const char *Stops; // "": a single instruction; "?" at the end: MayMissSources is true
        bool AfterRun = false, ListMode = false;
    } cases[] = {
        {Into, 0, {}, ""},
        {Into, 2, {}, "3 0"}, // the next line and the target of its jump; not 8, which has no source file
        {Into, 8, {}, "?"},
        {Into, 9, {3}, "3", true},
        {Over, 1, {}, ""},
        {Over, 0, {}, "1"},
        {Over, 2, {}, "3"}, // only the address after the call
        {Over, 8, {}, "9 ?"},
        {Over, 9, {3}, "3", true},
        {Over, 9, {3}, ""},
        {Out, 5, {1}, "1 ?"},
        {Out, 4, {9, 3}, "3 ?"},
        {Out, 4, {0, 3}, ""}, // 0 is an unused level, so the levels after it are not used either
        {Over, 2, {}, "3", false, true},
        {Into, 2, {}, "", false, true},
        {Out, 5, {1}, "", false, true},
    };
    for (const auto &c : cases) {
        session.ListMode = c.ListMode;
        TStepPlan plan(debugger, session, c.Address, c.Stack, 8);
        TStep step;
        if (c.Command == Into)
            step = plan.StepInto(c.AfterRun);
        else if (c.Command == Over)
            step = plan.StepOver(c.AfterRun);
        else
            step = plan.StepOut();
        QStringList stops;
        for (auto stop : step.Stops)
            stops << QString::number(stop);
        if (step.MayMissSources) stops << "?";
        EXPECT_EQ(stops.join(' '), c.Stops) << "command " << c.Command << " at " << c.Address;
    }
    EXPECT_TRUE(ReadFile(folder.filePath("DEBUGFILE/xxx.txt"))
                    .value_or("")
                    .contains("current pc = 00000002\nnext PC = 00000003\nnext PC = 00000000\n"));

    TInterruptedSession interrupted("DigitCounter", "Corvo01");
    interrupted.Target.State.PC = 1;
    TStepCommand stepOver(debugger, interrupted, dsStepOver, false, 8);
    while (const auto step = stepOver.NextStep())
        stepOver.Run(*step);
    EXPECT_EQ(interrupted.Target.State.PC, 2);

    session.ListMode = false;
    session.Compiler = "PICC"; // PICC programs begin with startup code, which the step skips
    EXPECT_EQ(TStepPlan(debugger, session, 0, {}, 8).StepInto(false).Stops, TStopList{3});
}
