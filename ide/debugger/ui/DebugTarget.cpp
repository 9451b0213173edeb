#include "ide/debugger/ui/DebugTarget.h"

#include "ide/board/IceBoard.h"
#include "ide/debugger/DebugHost.h"
#include "ide/emulator/EmulateManager.h"

TDebugTarget::TDebugTarget(std::unique_ptr<TDebugHost> host)
    : Host(std::move(host)), Board(new TIceBoard(*Host)), Simulator(new TEmulateManager(*Host)) {}
TDebugTarget::~TDebugTarget() = default;

TTarget &TDebugTarget::Active() {
    if (SoftwareEmulatorMode) return *Simulator;
    return *Board;
}

void TDebugTarget::StopThen(const std::function<void()> &work) {
    ++m_nCommandCount;
    Active().StopThen([work] { RunGuarded("TForm_MainWindow::EndRun", work); });
}

void TDebugTarget::StopThenStart(const std::function<void()> &run) {
    StopThen([=, this, command = m_nCommandCount + 1] {
        if (command == m_nCommandCount) return run();
        // If the user has chosen Pause in the meantime, OnPause() shows the source line where the program is
        // stopped. The interrupted run did not show it, because another run was waiting.
        if (TargetState.LastCommand == dsPause) OnPause();
    });
}

void TDebugTarget::Pause() {
    ++m_nCommandCount;
    if (!TargetState.IsInRun() && TargetState.LastCommand == dsStopped) return;
    TargetState.LastCommand = dsPause;
    if (TargetState.IsInRun())
        Active().Halt();
    else
        Active().ClearCache();
    OnPause();
}
