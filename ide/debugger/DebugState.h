#pragma once

#include <QtGlobal>

#include <utility>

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

// Which program of the open project the target holds. Nobody knows what a board holds that has failed: none.
enum class TTargetProgram { None, Old, Present };

// The one answer to three questions about the target.
class TTargetState {
public:
    // ---- Does it run?
    bool IsInRun() const { return m_IsInRun; } // or is still to return from a run
    bool IsRunning() const { return m_IsInRun && IsRunCommand(LastCommand); }
    void BeginRun() { m_IsInRun = true; }
    void EndRun() {
        m_IsInRun = false;
        if (std::exchange(m_HasChangedDuringRun, false)) SourcesChanged();
    }

    // ---- Has it got the program of the present sources?
    bool HasProgram() const { return m_Program != TTargetProgram::None; }
    bool IsCurrent() const { return m_Program == TTargetProgram::Present; }
    void SetProgram(TTargetProgram program) {
        m_Program = program;
        LastCommand = dsStopped;
    }
    // Or settings that the program depends on. A program that runs goes on; it is old once it has stopped.
    void SourcesChanged() {
        if (IsRunning())
            m_HasChangedDuringRun = true;
        else
            SetProgram(HasProgram() ? TTargetProgram::Old : TTargetProgram::None);
    }

    // ---- What was the last command?
    TDebugState LastCommand = dsStopped;

private:
    bool m_IsInRun = false, m_HasChangedDuringRun = false;
    TTargetProgram m_Program = TTargetProgram::None;
};
inline TTargetState TargetState;
