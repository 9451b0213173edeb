#include "ide/emulator/Target.h"

#include "ide/debugger/DebugState.h"

#include <QScopeGuard>

void TTarget::GoOn(bool oneInstruction) {
    if (m_IsRunning) return;
    // Each looks again before it begins: the one before it may have started another run.
    const auto workAfterRun = qScopeGuard([this] {
        for (const auto &work : std::exchange(m_WorkAfterRun, {}))
            QMetaObject::invokeMethod(
                &m_Context, [this, work] { EndRun(work); }, Qt::QueuedConnection);
    });
    {
        GoRunning = m_IsRunning = true;
        const auto stopped = qScopeGuard([this] {
            GoRunning = m_IsRunning = false;
            if (std::exchange(ChangedDuringRun, false)) DebugState = dsOutOfDate;
        });
        RunToStop(oneInstruction);
    }
    AfterRun();
}

void TTarget::EndRun(std::function<void()> work) {
    if (IsStopped()) return work();
    m_WorkAfterRun.push_back(std::move(work));
    Halt();
}
