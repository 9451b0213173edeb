#pragma once

#include <QDeadlineTimer>
#include <QElapsedTimer>
#include <QTimer>

// Runs while it is enabled and its interval is not 0. Connect timeout.
class TTimer : public QTimer {
    Q_OBJECT
public:
    explicit TTimer(QObject *parent = nullptr, int interval = 1000, bool enabled = false);

    bool Enabled() const { return m_bEnabled; }
    void SetEnabled(bool enabled);
    int Interval() const { return interval(); }
    void SetInterval(int milliseconds); // a running timer begins anew
    // For work that nobody waits for, but that holds up everything: it gets a small part of the time.
    void ThrottleAfter(const QElapsedTimer &work);

protected:
    void timerEvent(QTimerEvent *event) override;

private:
    void Update();

    bool m_bEnabled;
    QDeadlineTimer m_Rest;
};
