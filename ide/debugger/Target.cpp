#include "ide/debugger/Target.h"

#include "ide/debugger/DebugState.h"

#include <QScopeGuard>

void TTarget::TrackRun(const std::function<void()> &run) {
    if (m_IsRunning) return;
    const auto workAfterRun = qScopeGuard([this] {
        if (m_WorkAfterRun.empty()) return;
        // A single event calls all waiting functions, one after another. With one event for each function,
        // the next function could start while the previous one is waiting for the user's answer.
        const auto workInTurn = [this] {
            for (const auto &work : std::exchange(m_WorkAfterRun, {}))
                StopThen(work);
        };
        QMetaObject::invokeMethod(&m_Context, workInTurn, Qt::QueuedConnection);
    });
    m_IsRunning = true;
    TargetState.BeginRun();
    const auto stopped = qScopeGuard([this] {
        m_IsRunning = false;
        TargetState.EndRun();
    });
    run();
}

void TTarget::StopThen(std::function<void()> work) {
    if (IsStopped()) return work();
    m_WorkAfterRun.push_back(std::move(work));
    Halt();
}
