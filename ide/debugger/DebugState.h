#pragma once

#include <QtGlobal>

inline bool SoftwareEmulatorMode = false; // the simulator stands in for the board

// The command that the target was given last. It holds after the target has stopped by itself.
enum TDebugState : quint8 {
    dsStopped = 0, // none since the program came, or since a reset
    dsGo = 1,
    dsFreeRun = 2,
    dsSingleStep = 3,
    dsPause = 5,
    dsStepOver = 6,
    dsStepOut = 8,
    dsRunToCursor = 9
};

// The target runs on its own until it stops, however short that is.
constexpr bool IsRunCommand(TDebugState command) { return command != dsStopped && command != dsPause; }

// The program may have stopped within a line, or where no source is. Without a default: the compiler asks
// about a new command.
constexpr bool MayStopAnywhere(TDebugState command) {
    switch (command) {
    case dsGo:
    case dsFreeRun:
    case dsPause:
        return true;
    case dsStopped:
    case dsSingleStep:
    case dsStepOver:
    case dsStepOut:
    case dsRunToCursor:
        return false;
    }
    return false;
}

// The one answer to three questions about the target.
class TTargetState {
public:
    // ---- Does it run?
    bool IsInRun() const { return m_IsInRun; } // or is still to return from a run
    bool IsRunning() const { return m_IsInRun && IsRunCommand(LastCommand); }
    void BeginRun() { m_IsInRun = true; }
    void EndRun() { m_IsInRun = false; }

    // ---- Has it got a program of the open project? Nobody knows what a board holds that has failed: none.
    bool HasProgram() const { return m_HasProgram; }
    void SetProgram(bool has) {
        m_HasProgram = has;
        LastCommand = dsStopped;
    }

    // ---- What was the last command?
    TDebugState LastCommand = dsStopped;

private:
    bool m_IsInRun = false, m_HasProgram = false;
};
inline TTargetState TargetState;
