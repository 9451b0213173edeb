#pragma once

#include "ide/debugger/RamImages.h"
#include "ide/debugger/Target.h"

#include <functional>
#include <memory>

class TDebugHost;
class TEmulateManager;
class TIceBoard;

// The targets that can run the program, and the state of the active one.
//
// How a command runs: The handler of a menu item does all its work before it returns. A command such as Go
// waits until the program stops, which can take hours. While it waits, TTarget::Run() processes events, so
// that the user can continue to work. Therefore another command can arrive while the first one waits. Its
// handler runs inside the first handler, which only continues when the second one has returned. The rules:
// - A command that would disturb the run, such as a build, a reset or closing the project, passes its work to
//   StopThen(). Its handler returns, the first command ends, and then the work starts.
// - After a run or a question, a command has to check again whether the project is still open, because
//   another command may have closed it.
// - Two commands that open, change, build or close the project must not overlap. They use
//   TOpenProject::RunExclusively().
class TDebugTarget {
public:
    explicit TDebugTarget(std::unique_ptr<TDebugHost> host);
    ~TDebugTarget();

    const std::unique_ptr<TDebugHost> Host; // both targets use it
    const std::unique_ptr<TIceBoard> Board;
    const std::unique_ptr<TEmulateManager> Simulator;

    TTarget &Active(); // the simulator if SoftwareEmulatorMode is true, otherwise the board
    // The state of the active target at the last stop.
    SimRegisterState Registers;
    TRamImages Images;

    // Stops the run and calls "work" after the interrupted command has returned. If nothing is running, calls
    // it immediately. Errors in "work" are shown to the user.
    void StopThen(const std::function<void()> &work);
    // Like StopThen(), for work that starts the next run. First writes the value that the user is typing into
    // a cell. The run does not start if the board fails during this, or if another command calls StopThen(),
    // StopThenStart() or Pause() first.
    void StopThenStart(const std::function<void()> &run);
    // Returns how often StopThen(), StopThenStart() and Pause() have been called. If the number has changed
    // after a wait, another command has interrupted the current one.
    int CommandCount() const { return m_nCommandCount; }
    void Pause();
    std::function<void()> OnPause; // shows the paused program in the views

    // True while the program executes a step or Run to Cursor that the user has started. Until it ends,
    // further steps and Run to Cursor are ignored.
    bool m_bStepBusy = false;
    // True if the user has declined a reset after a stack error. The question does not appear again until the
    // next reset or download.
    bool m_bStackWarningDeclined = false;

private:
    int m_nCommandCount = 0;
};
