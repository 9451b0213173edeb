#include "platform/controls/Timer.h"

TTimer::TTimer(QObject *parent, int interval, bool enabled) : QTimer(parent), m_bEnabled(enabled) {
    SetInterval(interval);
}

void TTimer::SetEnabled(bool enabled) {
    if (enabled == m_bEnabled) return;
    m_bEnabled = enabled;
    Update();
}

void TTimer::SetInterval(int milliseconds) {
    setInterval(std::max(milliseconds, 0));
    Update();
}

void TTimer::ThrottleAfter(const QElapsedTimer &work) {
    constexpr qint64 longest = 30000;
    PauseFor(int(std::min(20 * work.elapsed(), longest)));
}

void TTimer::PauseFor(int milliseconds) { m_Rest = std::max(m_Rest, QDeadlineTimer(milliseconds)); }

void TTimer::timerEvent(QTimerEvent *event) {
    if (m_Rest.hasExpired()) QTimer::timerEvent(event);
}

void TTimer::Update() {
    if (m_bEnabled && interval() > 0)
        start();
    else
        stop();
}
