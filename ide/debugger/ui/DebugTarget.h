#pragma once

#include "ide/debugger/RamImages.h"
#include "ide/debugger/Target.h"

#include <functional>
#include <memory>

class TDebugHost;
class TEmulateManager;
class TIceBoard;

// The target of the open project: the emulator board or the simulator, whichever is in use.
class TDebugTarget {
public:
    explicit TDebugTarget(std::unique_ptr<TDebugHost> host);
    ~TDebugTarget();

    const std::unique_ptr<TDebugHost> Host; // what both ask of the IDE around them
    const std::unique_ptr<TIceBoard> Board;
    const std::unique_ptr<TEmulateManager> Simulator;

    TTarget &Active();
    // Its state as of the last stop.
    SimRegisterState Registers;
    TRamImages Images;

    // For commands that would pull something away from under a run: stops it, and does the work after
    // everything that waits for that run has gone on. Without a run the work is done at once.
    void StopThen(const std::function<void()> &work);
    // The same for work that lets the program run again: given up when another command comes before its turn.
    void StopThenStart(const std::function<void()> &run);
    int CommandCount() const { return m_nLastCommand; } // grows with each command that ends a run
    void Pause();
    std::function<void()> OnPause; // for what shows the state

    bool m_bStepBusy = false;             // a step or Run to Cursor waits
    bool m_bStackWarningDeclined = false; // until the next reset

private:
    int m_nLastCommand = 0; // of those that end a run
};
