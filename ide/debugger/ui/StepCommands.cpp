// Part of TRunCommands: the steps and Run to Cursor.

#include "ide/debugger/DebugHost.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/Target.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/RunCommands.h"
#include "ide/debugger/ui/TargetViews.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/IdeSettings.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Numbers.h"

#include <QApplication>
#include <QScopedValueRollback>

void TRunCommands::StartStep(TDebugState command) {
    if (!m_Window.Target->m_bStepBusy) m_Window.Target->StopThenStart([=, this] { Step(command, false); });
}

bool TRunCommands::Step(TDebugState command, bool isAutomatic) {
    m_Window.StopStepTimers();
    if (!EnsureProgramToRun(command == dsSingleStep, isAutomatic)) return false;
    if (!CheckAddressOrReset(ProgramCounter())) return false;
    const bool afterRun = MayStopAnywhere(TargetState.LastCommand);
    TStepCommand steps(*m_Window.Debugger, *m_Window.Target->Host, command, afterRun, MaxStops());
    std::optional<TStep> step = steps.NextStep();
    // In C projects, this check is not necessary: if the chip does not support all stops, TStepPlan returns
    // only one.
    if (m_Window.Current.Project->m_Compiler == "ASM" && !CheckBreakpointLimit(step->Stops)) return false;

    // The user can interrupt automatic steps with another step, but not a step that he has started himself.
    const QScopedValueRollback busy(m_Window.Target->m_bStepBusy, !isAutomatic);
    const int commands = m_Window.Target->CommandCount();
    const auto run = [&](TTarget &) {
        for (; step && commands == m_Window.Target->CommandCount(); step = steps.NextStep()) {
            m_Window.Timer_SearchSourceCode->SetEnabled(step->MayMissSources);
            steps.Run(*step);
        }
    };
    if (!Run(command, run, isAutomatic)) return false;
    return AskAboutStack() && commands == m_Window.Target->CommandCount();
}

// ---- Automatic steps: a timer starts one step after another until the program reaches a breakpoint

void TRunCommands::MainMenu_DebugAutoSingleStepClick() {
    StartSteps(*m_Window.Timer_AutoSingleStep, dsSingleStep);
}
void TRunCommands::MainMenu_DebugAutoStepOverClick() { StartSteps(*m_Window.Timer_AutoStepOver, dsStepOver); }

void TRunCommands::StartSteps(TTimer &timer, TDebugState command) {
    if (m_Window.Target->m_bStepBusy) return;
    m_Window.Target->StopThenStart([=, this, &timer] {
        m_Window.StopStepTimers();
        if (!EnsureProgramToRun(command == dsSingleStep)) return;
        timer.SetInterval(g_iDebugTimerInterval * (SoftwareEmulatorMode ? 4 : 1));
        timer.SetEnabled(true);
    });
}

void TRunCommands::Timer_AutoSingleStepTimer() { StepByTimer(*m_Window.Timer_AutoSingleStep, dsSingleStep); }
void TRunCommands::Timer_AutoStepOverTimer() { StepByTimer(*m_Window.Timer_AutoStepOver, dsStepOver); }

void TRunCommands::StepByTimer(TTimer &timer, TDebugState command) {
    // Do not start a step while a dialog is open. The dialog could not close until the step has ended.
    if (QApplication::activeModalWidget()) return;
    timer.SetEnabled(false);
    // Only the user may start a download. If he has switched from the simulator to the board since the last
    // step, the program must not start to run there.
    if (!TargetState.HasProgram()) return m_Window.Views->ShowDebugStatusMessage(dsStopped);
    if (TargetState.IsInRun() || !Step(command, true) || TargetState.LastCommand != command) return;
    const TStopList breakpoints = Breakpoints();
    const auto here = std::find(breakpoints.begin(), breakpoints.end(), uint32_t(ProgramCounter()));
    timer.SetEnabled(here == breakpoints.end());
}

// ---- Run to Cursor

void TRunCommands::MainMenu_DebugRunToCursorClick() {
    if (!m_Window.Target->m_bStepBusy) m_Window.Target->StopThenStart([this] { RunToCursor(); });
}

void TRunCommands::RunToCursor() {
    m_Window.StopStepTimers();
    const bool inProgramMemory = m_Window.TabSheet_ProgramMemory->isAncestorOf(QApplication::focusWidget());
    const TEditor *editor = m_Window.Pages.GetEditor();
    if (!inProgramMemory && !editor) return ShowMessageWindow(txNoEditor);
    const QString file = inProgramMemory ? QString() : editor->GetFileName();
    int line = inProgramMemory ? m_Window.SynEdit_ProgramMemory->CaretY() : editor->CaretY();
    const TLineHistory &history = m_Window.Pages.LineHistory;
    const int revision = history.Revision();

    if (!EnsureProgramToRun(false)) return;
    if (!inProgramMemory) line = history.LineNow(file, line, revision);
    if (m_Window.Target->Host->IsListMode() && !inProgramMemory)
        return ShowMessageWindow("Run To Cursor does not support list mode.");
    const TStopList stops = inProgramMemory ? m_Window.Debugger->AddressesOfProgramMemoryLine(line)
                                            : m_Window.Debugger->AddressesOfLine(file, line);
    if (stops.empty() || !CheckBreakpointLimit(stops)) return;
    m_Window.Timer_SearchSourceCode->SetEnabled(m_Window.Current.Project->m_Compiler != "PICC");
    const QScopedValueRollback busy(m_Window.Target->m_bStepBusy, true);
    if (!Run(dsRunToCursor, [&](TTarget &target) { target.Run(stops); })) return;
    m_Window.ShowOutputLine("***** Run to Cursor ! ***** PC=" + HexText(uint16_t(ProgramCounter()), 4));
    AskAboutStack();
}
