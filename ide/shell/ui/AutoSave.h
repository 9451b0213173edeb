#pragma once

#include <QtGlobal>

#include <array>

// Stores the state of the main window's timers while the computer is suspended. A stored state is not
// overwritten until it has been read: if the computer reports a second suspend without a resume, the timers
// have already been stopped, and their original state would be lost.
class TAutoSave {
public:
    void SetAutoSingleStep(bool enabled, quint32 interval) { m_Timers[0].Store(enabled, interval); }
    void SetAutoStepOver(bool enabled, quint32 interval) { m_Timers[1].Store(enabled, interval); }
    void SetDebugStatusDisplay(bool enabled, quint32 interval) { m_Timers[2].Store(enabled, interval); }
    void SetUSBConnectionStatus(bool enabled, quint32 interval) { m_Timers[3].Store(enabled, interval); }
    void SetReloadFile(bool enabled, quint32 interval) { m_Timers[4].Store(enabled, interval); }
    void SetKillHint(bool enabled, quint32 interval) { m_Timers[5].Store(enabled, interval); }

    void GetAutoSingleStep(bool &enabled, quint32 &interval) { m_Timers[0].Read(enabled, interval); }
    void GetAutoStepOver(bool &enabled, quint32 &interval) { m_Timers[1].Read(enabled, interval); }
    void GetDebugStatusDisplay(bool &enabled, quint32 &interval) { m_Timers[2].Read(enabled, interval); }
    void GetUSBConnectionStatus(bool &enabled, quint32 &interval) { m_Timers[3].Read(enabled, interval); }
    void GetReloadFile(bool &enabled, quint32 &interval) { m_Timers[4].Read(enabled, interval); }
    void GetKillHint(bool &enabled, quint32 &interval) { m_Timers[5].Read(enabled, interval); }

private:
    struct TTimerState {
        bool Enabled = false, Stored = false;
        quint32 Interval = 0;

        void Store(bool enabled, quint32 interval) {
            if (!Stored) *this = {enabled, true, interval};
        }
        void Read(bool &enabled, quint32 &interval) {
            enabled = Enabled;
            interval = Interval;
            Stored = false;
        }
    };
    std::array<TTimerState, 6> m_Timers;
};
