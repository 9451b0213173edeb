#pragma once

class TForm_MainWindow;

// The commands that let the program run: Go, Pause and the steps.
class TRunCommands {
public:
    explicit TRunCommands(TForm_MainWindow &) {}
    void BindCommands() {}

    bool m_bRebuildRequired = false; // this target has not got the project's program yet
    bool m_bStepBusy = false;        // a step or Run to Cursor waits

    void MainMenu_DebugGoClick() {}
    void MainMenu_DebugPauseClick() {}
};
