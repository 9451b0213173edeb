#include "ide/debugger/RunCommands.h"
#include "ide/build/BuildCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugCommands.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/SourceCommands.h"
#include "ide/editor/FileCommands.h"
#include "ide/emulator/Target.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"
#include "ide/shell/Messages.h"
#include "ide/texts/Multilanguage.h"
#include "ide/tools/LcdCommands.h"
#include "platform/Dialogs.h"
#include "platform/Numbers.h"

#include <QTimer>

void TRunCommands::BindCommands() {
    using T = TRunCommands;
    TForm_MainWindow &w = m_Window;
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

void TRunCommands::StopStepTimers() {
    for (TTimer *timer :
         {m_Window.Timer_AutoSingleStep, m_Window.Timer_AutoStepOver, m_Window.Timer_SearchSourceCode})
        timer->SetEnabled(false);
}

// ---- What every run needs

void TRunCommands::RebuildProgram() {
    if (SoftwareEmulatorMode)
        m_Window.Build->MainMenu_BuildBuildClick();
    else
        m_Window.Build->MainMenu_BuildBuildAndDownloadToICEClick();
}

bool TRunCommands::IsProgramCurrent(bool mayDecline) {
    if (!m_Window.Debugger) return false;
    const bool isOutOfDate = DebugState == dsOutOfDate;
    if (!m_bRebuildRequired && !isOutOfDate && !m_Window.Pages.CheckEditorsInProjectModified()) return true;

    int answer = mrYes;
    if (m_bRebuildRequired && !mayDecline)
        ShowMessageWindow(txMustRebuild);
    else
        answer = AskYesNo(txMustRebuild);
    if (answer == mrNo && !m_bRebuildRequired && !isOutOfDate) {
        m_Window.Files->MainMenu_FileSaveAllClick(); // the program of before the edits runs once more
        DebugState = dsStopped;
        return m_Window.Debugger != nullptr;
    }
    if (answer != mrYes) return false;
    RebuildProgram();
    return m_Window.Debugger && !m_bRebuildRequired && DebugState != dsOutOfDate;
}

bool TRunCommands::IsInProgram(int address) {
    if (address >= 0 && address < m_Window.LastBuild.CodeSize) return true;
    ShowMessageWindow(txPcOverCodeSize);
    m_Window.Debug->MainMenu_DebugResetICEClick();
    return false;
}

// C programs leave one to the debugger.
int TRunCommands::MaxStops() const {
    return m_Window.Open.Chip->BreakPoint - (m_Window.Open.Project->m_Compiler == "ASM" ? 0 : 1);
}

bool TRunCommands::FitsBreakpointLimit(const TStopList &stops) {
    if (int(stops.size()) <= MaxStops()) return true;
    ShowMessageWindow(QString("The Break Point Counter Is Over Max Break Point. : %1").arg(MaxStops()));
    return false;
}

TStopList TRunCommands::Breakpoints() const { return m_Window.Debugger->GetBreakpointAddresses(); }

int TRunCommands::ProgramCounter() { return m_Window.Debug->GetTarget().GetRegisterState().PC; }

bool TRunCommands::Run(const TStopList &stops, TRunKind kind) {
    TTarget &target = m_Window.Debug->GetTarget();
    target.ClearBreakpoints();
    for (uint32_t address : stops)
        target.AddBreakpoint(int(address));
    m_Window.Lcd->NotifyLcdEditorStartDebug();
    // A step mostly ends at once. Where it does not, nothing must look as if the program stood.
    QTimer lastsLong;
    lastsLong.setSingleShot(true);
    QObject::connect(&lastsLong, &QTimer::timeout, [this] {
        if (IsTargetRunning()) m_Window.Source->ClearExecutionLine();
    });
    lastsLong.start(100);
    if (kind == OneInstruction)
        target.Step();
    else
        target.Run();
    lastsLong.stop();
    m_Window.Source->EndStatusBlinking();
    m_Window.Timer_SearchSourceCode->SetEnabled(false);
    if (DebugState == dsStopped) return false;
    m_Window.Debug->GetDeviceStatus(true);
    return DebugState != dsPause || IsInProgram(ProgramCounter());
}

// ---- Go, Free Run and Pause

void TRunCommands::StartRun(TDebugState command, void (TRunCommands::*run)()) {
    if (GoRunning && DebugState == command) return; // just that is going on
    m_Window.Debug->EndRunForNext([=, this] { (this->*run)(); });
}

void TRunCommands::Go() {
    StopStepTimers();
    if (!IsProgramCurrent(false)) return;
    DebugState = dsGo;
    const TStopList breakpoints = Breakpoints();
    if (!FitsBreakpointLimit(breakpoints) || !IsInProgram(ProgramCounter())) return;

    const TProjectManager &project = *m_Window.Open.Project;
    for (bool again = true; again;) {
        const int from = ProgramCounter();
        m_Window.Debug->ShowDebugStatusMessage(dsGo);
        if (!Run(breakpoints)) return;
        const int address = ProgramCounter();
        m_Window.ShowOutputLine("***** Go Run ! ***** Occurred Break, PC=" + HexText(uint16_t(address), 4));
        // Where the chip comes to after a reset, before a C program begins.
        again = project.m_Compiler != "ASM" && address == project.m_ChipSize - 1 && address != from &&
                DebugState == dsGo;
    }
}

void TRunCommands::FreeRun() {
    StopStepTimers();
    if (!IsProgramCurrent(false) || !IsInProgram(ProgramCounter())) return;
    DebugState = dsFreeRun;
    m_Window.Debug->ShowDebugStatusMessage(dsFreeRun);
    Run({});
}

void TRunCommands::MainMenu_DebugPauseClick() {
    m_Window.Debug->ForgetNextRun();
    if (!GoRunning && (DebugState == dsStopped || DebugState == dsOutOfDate)) return;
    StopStepTimers();
    if (DebugState != dsOutOfDate) DebugState = dsPause;
    m_Window.Debug->ShowDebugStatusMessage(dsPause);
    m_Window.Lcd->EndLcdDebugDisplay();
    if (GoRunning)
        m_Window.Debug->GetTarget().Halt(); // the command that waits shows where
    else
        m_Window.Debug->GetDeviceStatus(true);
}
