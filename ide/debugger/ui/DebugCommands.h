#pragma once

#include <memory>

class TForm_MainWindow;
class TSimulator;

// Commands that choose the target, reset it and load the program into the simulator.
class TDebugCommands {
public:
    explicit TDebugCommands(TForm_MainWindow &window);
    ~TDebugCommands();
    void BindCommands();

    // Call OpenDebugger() after a project has been opened, and CloseDebugger() when it is closed.
    void OpenDebugger();
    void CloseDebugger();

    // ---- The simulator
    void SimulDeviceReset();
    void BuildAndDownloadToSimulator(); // only loads the program of the last build, despite its name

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
    const std::unique_ptr<TSimulator> m_LookAhead; // used by TNextStops
};
