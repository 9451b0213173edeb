#pragma once

#include "ide/shell/ui/AutoSave.h"

class TBoardLoader;
class TBuildHost;
class TForm_MainWindow;
class TIceBoard;

// The emulator board: its connection and its program.
class TBoardCommands {
public:
    explicit TBoardCommands(TForm_MainWindow &window);
    void BindCommands();

    // The program of the last build. False: the reason stands in the output list, and no old program runs.
    [[nodiscard]] bool DownloadToBoard();
    void ResetBoard(bool goToLine = true);
    void ResetWithoutProject(); // the one that was closed drives the chip's pins no longer
    void MainMenu_DebugInitializeICEBoardClick();
    TBoardLoader Loader(TBuildHost &host); // for the open project

    // ---- BoardConnection.cpp
    void Timer_USBConnectionStatusTimer();
    void SaveAndStopTimers(); // before the system sleeps
    void RestoreTimers();

private:
    void BoardHasFailed(const QString &reason);
    void BoardWasOpened();
    void InitializeBoard();
    void RunToFirstSourceLine();

    void BindPowerEvents();
    void Suspend();
    void Resume();

    TForm_MainWindow &m_Window;
    TIceBoard &m_Board;
    bool m_HasBoard = false; // as of the last look
    TAutoSave m_AutoSave;
};
