#pragma once

#include "ide/debugger/DebugState.h"

class TForm_MainWindow;

// The Debug menu.
class TDebugCommands {
public:
    explicit TDebugCommands(TForm_MainWindow &) {}

    void MainMenu_DebugPauseClick() {}
    void ShowDebugStatusMessage(TDebugState) {}
    // The LCD view leaves its debug display while a question is open, and takes it up again if a run goes on.
    void NotifyLcdEditorEndDebug() {}
    void NotifyLcdEditorStartDebug() {}
    void ShowLcdEditor(bool) {}
};
