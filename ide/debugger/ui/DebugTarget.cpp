#include "ide/debugger/ui/DebugTarget.h"

#include "ide/board/IceBoard.h"
#include "ide/debugger/DebugHost.h"
#include "ide/emulator/EmulateManager.h"

#include <QAbstractItemView>
#include <QApplication>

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

// If the user has typed a value into a cell but not pressed Return, writes the value. Otherwise, the program
// would run with the old value, and the new one would be written when the cell loses the focus. Returns false
// if the board fails during this. In this case, the user has seen a message.
static bool TryEndCellEdit() {
    const bool hadProgram = TargetState.HasProgram();
    QWidget *control = QApplication::focusWidget();
    while (control && !qobject_cast<QAbstractItemView *>(control))
        control = control->parentWidget();
    if (control) control->setFocus();
    return TargetState.HasProgram() == hadProgram;
}

void TDebugTarget::StopThenStart(const std::function<void()> &run) {
    StopThen([=, this, command = m_nCommandCount + 1] {
        if (command == m_nCommandCount) {
            if (TryEndCellEdit()) run();
            return;
        }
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
