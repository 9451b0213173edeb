#pragma once

#include "ide/settings/ConfigurationWord.h"

class TBuildHost;
class TChipProperty;
class TIceBoard;
class TProjectManager;
class TUiProcess;

// False: the reason stands in the output list.
bool ResetBoard(TIceBoard &board, TBuildHost &host, const TUiProcess &ui);

// Makes the emulator board ready for the project's chip and brings programs to it. Where a function gives
// false, the reason stands in the output list; a TTargetError means that the board itself has failed.
class TBoardLoader {
public:
    // All outlive the loader.
    TBoardLoader(TIceBoard &board, TBuildHost &host, const TProjectManager &project,
                 const TChipProperty &chip, const TUiProcess &ui, TSupplyVoltage voltage);

    [[nodiscard]] bool Initialize(); // loads the board's logic; its chip must be that of the project
    [[nodiscard]] bool Reset();

    // The project's program: Load, then FinishLoad once the views show it.
    [[nodiscard]] bool Load(const QString &image);
    [[nodiscard]] bool FinishLoad();

    // The small program that keeps the oscillator running while it is calibrated; it runs afterwards.
    [[nodiscard]] bool StartTrimProgram(const QString &image);

private:
    bool Error(const QStringList &lines);
    bool MakeReady(bool forCalibration);
    bool CheckChip(int chipId);
    bool VerifyChipIdentity();
    bool WriteConfig(int word);
    void SetOscillatorOutput();
    bool CopyCode();
    bool ReadProgram(const QString &path);
    bool DownloadProgramRom();
    bool VerifyReadBack(const QByteArray &held);

    TIceBoard &m_Board;
    TBuildHost &m_Host;
    const TProjectManager &m_Project;
    const TChipProperty &m_Chip;
    const TConfigObject &m_Config;
    const TUiProcess &m_Ui;
    QString m_ChipName; // the maker's
    TSupplyVoltage m_Voltage;
    int m_ConfigWord = 0;
    QByteArray m_Program;
    QString m_ReadBackFile;
};
