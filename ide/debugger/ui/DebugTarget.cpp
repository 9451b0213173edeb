#include "ide/debugger/ui/DebugTarget.h"

#include "ide/board/IceBoard.h"
#include "ide/debugger/DebugHost.h"
#include "ide/emulator/EmulateManager.h"

TDebugTarget::TDebugTarget(std::unique_ptr<TDebugHost> host)
    : Host(std::move(host)), Board(new TIceBoard(*Host)), Simulator(new TEmulateManager(*Host)) {}
TDebugTarget::~TDebugTarget() = default;

TTarget &TDebugTarget::InUse() {
    if (SoftwareEmulatorMode) return *Simulator;
    return *Board;
}

void TDebugTarget::EndRun(const std::function<void()> &work) {
    ++m_nLastCommand;
    InUse().EndRun([work] { Guarded("TForm_MainWindow::EndRun", work); });
}

void TDebugTarget::EndRunForNext(const std::function<void()> &run) {
    EndRun([=, this, command = m_nLastCommand + 1] {
        if (command == m_nLastCommand) return run();
        if (TargetState.LastCommand == dsPause) OnPause(); // the run before left it to this one to show where
    });
}

void TDebugTarget::Pause() {
    ++m_nLastCommand;
    if (!TargetState.IsInRun() && TargetState.LastCommand == dsStopped) return;
    TargetState.LastCommand = dsPause;
    TargetState.IsInRun() ? InUse().Halt() : InUse().Forget(); // the command that waits shows where
    OnPause();
}
