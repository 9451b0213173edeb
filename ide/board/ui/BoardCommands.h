#pragma once

#include "ide/shell/ui/AutoSave.h"

class TBoardLoader;
class TBuildHost;
class TForm_MainWindow;
class TIceBoard;

// Commands for the emulator board: the connection, downloads and resets.
class TBoardCommands {
public:
    explicit TBoardCommands(TForm_MainWindow &window);
    void BindCommands();

    // Downloads the program of the last build. If this fails, shows the error and returns false. After such a
    // failure, the previous program can no longer be debugged either.
    [[nodiscard]] bool DownloadToBoard();
    void ResetBoard(bool goToLine = true); // goToLine: the editor shows the line where the program is stopped
    // Resets the board after a project has been closed, so that the project's program no longer controls the
    // chip's pins.
    void ResetWithoutProject();
    void MainMenu_DebugInitializeICEBoardClick();
    TBoardLoader Loader(TBuildHost &host); // returns a loader for the open project

    // ---- BoardConnection.cpp
    void Timer_USBConnectionStatusTimer();
    void SaveAndStopTimers(); // call this before the system goes to sleep
    void RestoreTimers();     // call this after the system has woken up

private:
    void BoardHasFailed(const QString &reason);
    void BoardWasConnected();
    void InitializeBoard();
    void RunToFirstSourceLine();

    void BindPowerEvents();
    void Suspend();
    void Resume();

    TForm_MainWindow &m_Window;
    TIceBoard &m_Board;
    bool m_HasBoard = false; // result of the last check by Timer_USBConnectionStatusTimer()
    TAutoSave m_AutoSave;
};
