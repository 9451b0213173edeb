#pragma once

#include "ide/debugger/DebugState.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/RamImages.h"

#include <functional>
#include <memory>

class TForm_MainWindow;

// The target itself: which one it is, what it holds, and the views of its state.
class TDebugCommands {
public:
    explicit TDebugCommands(TForm_MainWindow &) {}
    void BindCommands() {}

    std::unique_ptr<TDebuggerManager> m_pDebuggerManager; // null while no project is open
    TRamImages m_RamImages;
    bool m_bDownloadInProgress = false;

    // For commands that would pull something away from under a run: stops it, and does the work after
    // everything that waits for that run has gone on. Without a run the work is done at once.
    void EndRun(const std::function<void()> &work) { work(); }

    // ---- the simulator in place of the board
    void SimulDeviceReset() {}
    void BuildAndDownloadToSimulator() {} // loads the program of the last build

    void GetDeviceStatus() {} // reads the target's state and brings all views up to date
    void ShowDebugStatusMessage(TDebugState) {}

    // ---- the LCD view leaves its debug display while a question is open, and takes it up again if a run
    // goes on.
    void NotifyLcdEditorEndDebug() {}
    void NotifyLcdEditorStartDebug() {}
    void ShowLcdEditor(bool) {}
};
