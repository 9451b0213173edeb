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

    // Downloads the program of the last build, and shows messages about errors. If it returns false, the
    // previous program cannot be debugged any more either.
    [[nodiscard]] bool DownloadToBoard();
    void ResetBoard(bool goToLine = true); // goToLine: the editor shows the line where the program is stopped
    // Call this after a project has been closed, so that its program no longer controls the chip's pins.
    void ResetWithoutProject();
    void MainMenu_DebugInitializeICEBoardClick();
    TBoardLoader Loader(TBuildHost &host); // for the open project

    // ---- BoardConnection.cpp
    void Timer_USBConnectionStatusTimer();
    void SaveAndStopTimers(); // before the system sleeps
    void RestoreTimers();     // when it has woken up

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
