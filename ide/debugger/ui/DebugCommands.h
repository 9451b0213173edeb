#pragma once

#include <memory>

class TForm_MainWindow;
class TSimulator;

// The target itself: which one it is, its reset, and the program that it gets.
class TDebugCommands {
public:
    explicit TDebugCommands(TForm_MainWindow &window);
    ~TDebugCommands();
    void BindCommands();

    void OpenDebugger(); // for the project that is open now
    void CloseDebugger();

    // ---- the simulator in place of the board
    void SimulDeviceReset();
    void BuildAndDownloadToSimulator(); // loads the program of the last build, and builds nothing

    void UseSoftwareEmulatorClick();
    void MainMenu_DebugResetICEClick();
    void MainMenu_DebugDebugWithListFileClick() { SetSourceMode(false); }
    void MainMenu_DebugDebugWithSourceFileClick() { SetSourceMode(true); }

private:
    void SetSourceMode(bool on);
    void SwitchTarget(bool toSimulator);
    void ResetTarget();
    void LoadProgram();

    TForm_MainWindow &m_Window;
    const std::unique_ptr<TSimulator> m_LookAhead; // for the stops of the next step
};
