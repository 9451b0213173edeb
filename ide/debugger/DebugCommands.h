#pragma once

#include "ide/debugger/DebugState.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/RamImages.h"
#include "ide/debugger/WindowDebugHost.h"
#include "ide/emulator/EmulateManager.h"

#include <functional>
#include <memory>

class TForm_MainWindow;

// The target itself: which one it is, what it holds, and the views of its state.
class TDebugCommands {
public:
    explicit TDebugCommands(TForm_MainWindow &window);
    ~TDebugCommands();
    void BindCommands();

    TRamImages m_RamImages;

    void OpenDebugger(); // for the project that is open now
    void CloseDebugger();

    TDebugHost &DebugHost() { return m_Host; }
    TTarget &GetTarget();
    // For commands that would pull something away from under a run: stops it, and does the work after
    // everything that waits for that run has gone on. Without a run the work is done at once.
    void EndRun(const std::function<void()> &work);
    // The same for work that lets the program run again: given up when another command comes before its turn.
    void EndRunForNext(const std::function<void()> &run);
    void ForgetNextRun() { ++m_nLastCommand; }

    // ---- the simulator in place of the board
    void SimulDeviceReset();
    void BuildAndDownloadToSimulator(); // loads the program of the last build

    void ShowProgram(); // that has come to the target: its variables, memory use and state

    // Reads the target's state and brings all views up to date. With goToLine the editor shows the line where
    // the program stands.
    void GetDeviceStatus(bool goToLine = false);
    void ShowDebugStatusMessage(TDebugState state, bool isAutomatic = false);

    void UseSoftwareEmulatorClick();
    void MainMenu_DebugResetICEClick();
    void MainMenu_DebugDebugWithListFileClick() { SetSourceMode(false); }
    void MainMenu_DebugDebugWithSourceFileClick() { SetSourceMode(true); }

private:
    void SetSourceMode(bool on);
    void SwitchTarget(bool toSimulator);
    void ResetTarget();
    void LoadProgram();
    void ShowVariables();

    int m_nLastCommand = 0; // of those that end a run
    TForm_MainWindow &m_Window;
    TWindowDebugHost m_Host;
    TEmulateManager m_EmulateManager;
    TSimulator m_LookAhead; // for the stops of the next step
};
