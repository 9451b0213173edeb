#pragma once

#include "ide/shell/AutoSave.h"

class TBoardLoader;
class TBuildHost;
class TForm_MainWindow;
class TIceBoard;

// The emulator board: its connection, its program, and the calibration of the chip's oscillator.
class TBoardCommands {
public:
    explicit TBoardCommands(TForm_MainWindow &window);
    void BindCommands();

    // The program of the last build. False: the reason stands in the output list, and no old program runs.
    [[nodiscard]] bool DownloadToBoard();
    void ResetBoard();
    void MainMenu_DebugInitializeICEBoardClick();

    // ---- CalibrationCommands.cpp
    void OfferIrcfCalibration(); // when a project was opened and a board is there
    // The settings window gets the result; frequency: the place in the chip's list. False: it was told why
    // not.
    bool CalculateBestIRCF(int frequency);

    // ---- BoardConnection.cpp
    void Timer_USBConnectionStatusTimer();
    void SaveAndStopTimers(); // before the system sleeps
    void RestoreTimers();

private:
    TBoardLoader Loader(TBuildHost &host);
    void BoardHasFailed(const QString &reason);
    void BoardWasOpened();
    void InitializeBoard();
    void RunToFirstSourceLine();

    QString Calibrate(int frequency);
    QString StartTrimProgram();
    bool CalibrateProject();

    void BindPowerEvents();
    void Suspend();
    void Resume();

    TForm_MainWindow &m_Window;
    TIceBoard &m_Board;
    bool m_HasBoard = false; // as of the last look
    TAutoSave m_AutoSave;
};
