#pragma once

#include "ide/settings/ConfigurationWord.h"

class TBuildHost;
class TChipProperty;
class TIceBoard;
class TProjectManager;
class TUiProcess;

// Resets the board and writes the result to the output list. Returns false if the reset has failed.
bool ResetBoard(TIceBoard &board, TBuildHost &host, const TUiProcess &ui);

// Prepares the emulator board for the project's chip, and downloads programs to it. If an error occurs, the
// functions return false or throw a TTargetError. Most messages appear in the output list.
class TBoardLoader {
public:
    // The loader keeps references to these objects, so they must outlive it.
    TBoardLoader(TIceBoard &board, TBuildHost &host, const TProjectManager &project,
                 const TChipProperty &chip, const TUiProcess &ui, TSupplyVoltage voltage);

    // Configures the board's logic, and checks that the board can emulate the project's chip.
    [[nodiscard]] bool Initialize();
    [[nodiscard]] bool Reset();

    // Downloads the project's program in two steps. Call Load(), update the views that show the program, and
    // then call FinishLoad().
    [[nodiscard]] bool Load(const QString &image);
    [[nodiscard]] bool FinishLoad();

    // Downloads the small program that keeps the oscillator running during its calibration, and starts it.
    [[nodiscard]] bool StartTrimProgram(const QString &image);

    void SetOscillatorOutput(); // also sets the supply voltage

private:
    bool Error(const QStringList &lines);
    bool MakeReady(bool forCalibration);
    bool CheckChip(int chipId);
    bool VerifyChipIdentity();
    bool WriteConfig(int word);
    bool CopyCode();
    bool ReadProgram(const QString &path);
    bool DownloadProgramRom();
    bool VerifyReadBack(const QByteArray &readBack);

    TIceBoard &m_Board;
    TBuildHost &m_Host;
    const TProjectManager &m_Project;
    const TChipProperty &m_Chip;
    const TConfigObject &m_Config;
    const TUiProcess &m_Ui;
    QString m_MappedChip;
    TSupplyVoltage m_Voltage;
    int m_ConfigWord = 0;
    QByteArray m_Program;
    QString m_ReadBackFile;
};
