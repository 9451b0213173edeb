#pragma once

#include <QtGlobal>

inline bool SoftwareEmulatorMode = false; // true: the simulator, not the emulator board, runs the program

// The last command that the target received. The value does not change when the program stops by itself, for
// example at a breakpoint.
enum TDebugState : quint8 {
    dsStopped = 0, // no command since the program was loaded or reset
    dsGo = 1,
    dsFreeRun = 2,
    dsSingleStep = 3,
    dsPause = 5,
    dsStepOver = 6,
    dsStepOut = 8,
    dsRunToCursor = 9
};

// Returns true for all commands that let the program run, including single steps.
constexpr bool IsRunCommand(TDebugState command) { return command != dsStopped && command != dsPause; }

// Returns true if this command can leave the program stopped in the middle of a source line, or in code
// without source. The switch has no default case, so that the compiler warns if a new command is
// missing here.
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

// What the active target is doing.
class TTargetState {
public:
    // ---- Is the program running?
    // IsInRun() is true until TTarget::Run() returns. IsRunning() becomes false earlier if the user
    // chooses Pause.
    bool IsInRun() const { return m_IsInRun; }
    bool IsRunning() const { return m_IsInRun && IsRunCommand(LastCommand); }
    void BeginRun() { m_IsInRun = true; }
    void EndRun() { m_IsInRun = false; }

    // ---- Does the target contain the program of the open project?
    // HasProgram() is false after a build until the new program has been loaded. It is also false after an
    // error of the board, because the board's program memory may then contain anything.
    bool HasProgram() const { return m_HasProgram; }
    void SetProgram(bool has) {
        m_HasProgram = has;
        LastCommand = dsStopped;
    }

    TDebugState LastCommand = dsStopped;

private:
    bool m_IsInRun = false, m_HasProgram = false;
};
inline TTargetState TargetState;
