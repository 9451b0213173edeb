#include "ide/emulator/Target.h"

#include "ide/debugger/DebugState.h"

#include <QScopeGuard>

void TTarget::GoOn(bool oneInstruction) {
    if (m_IsRunning) return;
    const auto workAfterRun = qScopeGuard([this] {
        if (m_WorkAfterRun.empty()) return;
        // One after the other: none begins while the one before it still asks the user something.
        const auto workInTurn = [this, works = std::exchange(m_WorkAfterRun, {})] {
            for (const auto &work : works)
                EndRun(work);
        };
        QMetaObject::invokeMethod(&m_Context, workInTurn, Qt::QueuedConnection);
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
