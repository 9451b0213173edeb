#pragma once

#include "ide/debugger/DebugState.h"

#include <QString>

class TForm_MainWindow;

// Updates all views that show the target's state.
class TTargetViews {
public:
    explicit TTargetViews(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // Call this after a program has been loaded into the target. Also shows the program's variables and
    // memory usage.
    void ShowProgram();
    // Reads the registers and the memory of the target and updates all views. goToLine: true also opens the
    // source file and moves the caret to the line at which the program is stopped.
    void GetDeviceStatus(bool goToLine = false);
    void ClearRunStatus(); // clears the status text; call this after a reset or an error of the board

    // ---- The text in the status bar. It blinks while the program runs.
    void ShowDebugStatusMessage(TDebugState state, bool isAutomatic = false);
    void Timer_DebugStatusDisplayTimer();
    void EndStatusBlinking(); // keeps the text, but removes its colours

private:
    void ShowVariables();

    TForm_MainWindow &m_Window;
    QString m_asDebugStatus; // the status text, which is kept here while the label is empty
};
