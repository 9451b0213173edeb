#pragma once

#include "ide/debugger/DebugState.h"

#include <QString>

class TForm_MainWindow;

// Everything that shows the target's state, brought up to date together.
class TTargetViews {
public:
    explicit TTargetViews(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void ShowProgram(); // that has come to the target: its variables, memory use and state
    // Reads the state and shows it in all views; gives nothing. With goToLine the editor shows the line where
    // the program stands; one that is none of these sources stands at no line.
    void GetDeviceStatus(bool goToLine = false);
    void ShowStopped(); // after a reset: nothing is under way

    // ---- the text in the status bar
    void ShowDebugStatusMessage(TDebugState state, bool isAutomatic = false);
    void Timer_DebugStatusDisplayTimer();
    void EndStatusBlinking(); // the text of the last run stays, without the colours of a running program

private:
    void ShowVariables();

    TForm_MainWindow &m_Window;
    QString m_asDebugStatus; // while it is blinked away
};
