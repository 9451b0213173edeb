#include "ide/debugger/ui/RunCommands.h"

#include "ide/board/IceBoard.h"
#include "ide/build/ui/BuildCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugHost.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/Target.h"
#include "ide/debugger/ui/DebugCommands.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/SourceCommands.h"
#include "ide/debugger/ui/TargetViews.h"
#include "ide/editor/ui/FileCommands.h"
#include "ide/lcd/ui/LcdCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Dialogs.h"
#include "platform/Numbers.h"

#include <QApplication>
#include <QTimer>

void TRunCommands::BindCommands() {
    using T = TRunCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_BuildBuildAndDebugRun, this, &T::MainMenu_BuildBuildAndDebugRunClick);
    w.Bind(w.MainMenu_DebugGo, this, &T::MainMenu_DebugGoClick);
    w.Bind(w.MainMenu_DebugFreeRun, this, &T::MainMenu_DebugFreeRunClick);
    w.Bind(w.MainMenu_DebugPause, this, &T::MainMenu_DebugPauseClick);
    w.Bind(w.MainMenu_DebugRunToCursor, this, &T::MainMenu_DebugRunToCursorClick);
    w.Bind(w.MainMenu_DebugSingleStep, this, &T::MainMenu_DebugSingleStepClick);
    w.Bind(w.MainMenu_DebugStepOver, this, &T::MainMenu_DebugStepOverClick);
    w.Bind(w.MainMenu_DebugStepOut, this, &T::MainMenu_DebugStepOutClick);
    w.Bind(w.MainMenu_DebugAutoSingleStep, this, &T::MainMenu_DebugAutoSingleStepClick);
    w.Bind(w.MainMenu_DebugAutoStepOver, this, &T::MainMenu_DebugAutoStepOverClick);
    w.Bind(w.Timer_AutoSingleStep, &QTimer::timeout, this, &T::Timer_AutoSingleStepTimer);
    w.Bind(w.Timer_AutoStepOver, &QTimer::timeout, this, &T::Timer_AutoStepOverTimer);
}

// ---- Conditions of every run

bool TRunCommands::EnsureProgramToRun(bool mayDecline, bool isAutomatic) {
    if (!m_Window.Debugger) return false;
    m_Window.Target->Active().ClearCache(); // the user may have pressed the board's reset button
    if (m_Window.Build->IsProgramCurrent()) return true;

    int answer = mrYes;
    if (!TargetState.HasProgram() && !mayDecline)
        ShowMessageWindow(txMustRebuild);
    else
        answer = isAutomatic ? AskWithDefaultNo(txMustRebuild) : AskYesNo(txMustRebuild);
    if (answer == mrNo && TargetState.HasProgram()) { // do not ask again until the next change
        if (m_Window.Pages.HasUnsavedSourceEdits()) m_Window.Files->MainMenu_FileSaveAllClick();
        if (m_Window.Debugger) m_Window.Build->AcceptInputs();
        return m_Window.Debugger != nullptr;
    }
    if (answer != mrYes) return false;
    m_Window.Build->RebuildProgram();
    return m_Window.Debugger && TargetState.HasProgram();
}

bool TRunCommands::CheckAddressOrReset(int address) {
    if (address >= 0 && address < m_Window.LastBuild.CodeSize) return true;
    ShowMessageWindow(txPcOverCodeSize);
    m_Window.Debug->MainMenu_DebugResetICEClick();
    return false;
}

// In C projects, the debugger leaves one of the chip's breakpoints unused.
int TRunCommands::MaxStops() const {
    return m_Window.Current.Chip->BreakPoint - (m_Window.Current.Project->m_Compiler == "ASM" ? 0 : 1);
}

bool TRunCommands::CheckBreakpointLimit(const TStopList &stops) {
    if (int(stops.size()) <= MaxStops()) return true;
    ShowMessageWindow(QString("The Break Point Counter Is Over Max Break Point. : %1").arg(MaxStops()));
    return false;
}

TStopList TRunCommands::Breakpoints() const { return m_Window.Debugger->GetBreakpointAddresses(); }

int TRunCommands::ProgramCounter() { return m_Window.Target->Active().GetRegisterState().PC; }

bool TRunCommands::Run(TDebugState command, const std::function<void(TTarget &target)> &run,
                       bool isAutomatic) {
    TargetState.LastCommand = command;
    m_Window.Views->ShowDebugStatusMessage(command, isAutomatic);
    m_Window.Lcd->NotifyLcdEditorStartDebug();
    // If the run takes longer than most steps, remove the highlight from the current line. Otherwise, the
    // program would seem to be stopped there.
    QTimer longRunTimer;
    longRunTimer.setSingleShot(true);
    QObject::connect(&longRunTimer, &QTimer::timeout, [this] {
        if (TargetState.IsRunning()) m_Window.Source->ClearExecutionLine();
    });
    longRunTimer.start(100);
    if (!isAutomatic) m_Window.Pages.TimeSinceTyping.invalidate(); // ignore keys from before this run
    run(m_Window.Target->Active());
    longRunTimer.stop();
    m_Window.Views->EndStatusBlinking();
    m_Window.Timer_SearchSourceCode->SetEnabled(false);
    // After Pause, move the caret to the source line. After any other stop, only do so if the user is not
    // typing and no menu is open. Otherwise, a command such as Paste would change another page. If another
    // command has ended the run, such as a build, never move the caret.
    const bool isPaused = TargetState.LastCommand == dsPause,
               isUserBusy = m_Window.Pages.IsTyping() || QApplication::activePopupWidget();
    m_Window.Views->GetDeviceStatus(!m_Window.Target->Active().IsWorkWaiting() && (isPaused || !isUserBusy));
    return TargetState.LastCommand != dsPause || CheckAddressOrReset(ProgramCounter());
}

// Call this after the views have been updated, so that the user sees where the error happened. Another
// command may close the project while the question is open.
bool TRunCommands::AskAboutStack() {
    if (m_Window.Target->Active().IsWorkWaiting()) return true;
    const SimRegisterState state = m_Window.Target->Active().GetRegisterState();
    // After a stack underflow, the simulator cannot leave the return instruction. Therefore the question
    // appears each time, even if the user has declined it before. Without the question, nothing at all
    // would happen.
    const bool isStuck = SoftwareEmulatorMode && state.StackUnderflow;
    bool &isDeclined = m_Window.Target->m_bStackWarningDeclined;
    if (isStuck) isDeclined = false;
    if ((!state.StackOverflow && !state.StackUnderflow) || !m_Window.Target->Host->WarnsOfStackErrors())
        return !isStuck;
    if (AskWithDefaultNo("Stack UnderFlow or OverFlow!! Do you want to reset ICE ?") == mrYes)
        m_Window.Debug->MainMenu_DebugResetICEClick();
    else
        isDeclined = !isStuck;
    return !isStuck;
}

// ---- Go, Free Run and Pause

void TRunCommands::StartRun(TDebugState command, void (TRunCommands::*run)()) {
    // True if another command, such as a reset, is ending the run.
    const bool isEnding = m_Window.Target->Active().IsWorkWaiting();
    if (TargetState.IsInRun() && TargetState.LastCommand == command && !isEnding)
        return; // the same command is already running
    m_Window.Target->StopThenStart([=, this] { (this->*run)(); });
}

void TRunCommands::Go() {
    m_Window.StopStepTimers();
    if (!EnsureProgramToRun(false)) return;
    const TStopList breakpoints = Breakpoints();
    if (!CheckBreakpointLimit(breakpoints) || !CheckAddressOrReset(ProgramCounter())) return;

    const TProjectManager &project = *m_Window.Current.Project;
    for (bool again = true; again;) {
        const int from = ProgramCounter();
        if (!Run(dsGo, [&](TTarget &target) { target.Run(breakpoints); })) return;
        const int address = ProgramCounter();
        m_Window.ShowOutputLine("***** Go Run ! ***** Occurred Break, PC=" + HexText(uint16_t(address), 4));
        // After a reset, the chip can stop at the last address of the ROM, before the C program begins. In
        // this case, Go continues the run.
        again = project.m_Compiler != "ASM" && address == project.m_ChipSize - 1 && address != from &&
                TargetState.LastCommand == dsGo;
    }
    AskAboutStack();
}

void TRunCommands::FreeRun() {
    m_Window.StopStepTimers();
    if (!EnsureProgramToRun(false) || !CheckAddressOrReset(ProgramCounter())) return;
    if (Run(dsFreeRun, [](TTarget &target) { target.Run({}); })) AskAboutStack();
}

void TRunCommands::MainMenu_BuildBuildAndDebugRunClick() {
    m_Window.Target->StopThen([this] {
        if (!m_Window.Current.Project) return;
        m_Window.Build->RebuildProgram();
        if (TargetState.HasProgram()) MainMenu_DebugGoClick();
    });
}

void TRunCommands::MainMenu_DebugPauseClick() {
    // Target->Pause() does not end automatic steps if the timer has not started the first step yet.
    m_Window.StopStepTimers();
    // If the connection to the board was interrupted during a run, HasProgram() is false, but the program may
    // still be running.
    TIceBoard &board = *m_Window.Target->Board;
    if (!SoftwareEmulatorMode && !TargetState.HasProgram() && board.Status() == 1) {
        board.Stop();
        board.ClearCache(); // the program may have changed the registers since they were read
    }
    m_Window.Target->Pause();
}
