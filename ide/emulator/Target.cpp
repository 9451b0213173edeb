#include "ide/emulator/Target.h"

#include "ide/debugger/DebugState.h"

void TTarget::GoOn(bool oneInstruction) {
    if (m_IsRunning) return;
    GoRunning = m_IsRunning = true;
    RunToStop(oneInstruction);
    GoRunning = m_IsRunning = false;
    if (std::exchange(ChangedDuringRun, false)) DebugState = dsOutOfDate;
    AfterRun();
    // Each looks again before it begins: the one before it may have started another run.
    for (const auto &work : std::exchange(m_WorkAfterRun, {}))
        QMetaObject::invokeMethod(
            &m_Context, [this, work] { EndRun(work); }, Qt::QueuedConnection);
}

void TTarget::EndRun(std::function<void()> work) {
    if (IsStopped()) return work();
    m_WorkAfterRun.push_back(std::move(work));
    Halt();
}
