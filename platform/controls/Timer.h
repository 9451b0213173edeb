#pragma once

#include <QDeadlineTimer>
#include <QElapsedTimer>
#include <QTimer>

// A timer that runs while it is enabled and its interval is not 0. Like QTimer, it emits timeout().
class TTimer : public QTimer {
    Q_OBJECT
public:
    explicit TTimer(QObject *parent = nullptr, int interval = 1000, bool enabled = false);

    bool Enabled() const { return m_bEnabled; }
    void SetEnabled(bool enabled);
    int Interval() const { return interval(); }
    void SetInterval(int milliseconds); // a running timer starts again from the beginning
    // Call this after background work that has blocked the program. The timer then pauses for 20 times as
    // long as the work took, but for 30 seconds at most, so that the program remains usable.
    void ThrottleAfter(const QElapsedTimer &work);
    void PauseFor(int milliseconds); // does not shorten a longer pause

protected:
    void timerEvent(QTimerEvent *event) override;

private:
    void Update();

    bool m_bEnabled;
    QDeadlineTimer m_Rest;
};
