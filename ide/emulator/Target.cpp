#include "ide/emulator/Target.h"

void TTarget::GoOn(bool oneInstruction) {
    if (m_IsRunning) return;
    m_IsRunning = true;
    RunToStop(oneInstruction);
    m_IsRunning = false;
    AfterRun();
    for (const auto &work : std::exchange(m_WorkAfterRun, {}))
        QMetaObject::invokeMethod(&m_Context, work, Qt::QueuedConnection);
}

void TTarget::EndRun(std::function<void()> work) {
    if (IsStopped()) return work();
    m_WorkAfterRun.push_back(std::move(work));
    Halt();
}
