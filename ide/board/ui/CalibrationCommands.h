#pragma once

#include <QString>

class TForm_MainWindow;
class TIceBoard;

// The calibration of the chip's oscillator on the emulator board.
class TCalibrationCommands {
public:
    explicit TCalibrationCommands(TForm_MainWindow &window);

    void OfferIrcfCalibration(); // when a project was opened and a board is there
    // The settings window gets the result; frequency: the place in the chip's list. False: it was told why
    // not.
    bool CalculateBestIRCF(int frequency);

private:
    QString Calibrate(int frequency);
    QString StartTrimProgram();
    bool CalibrateProject();

    TForm_MainWindow &m_Window;
    TIceBoard &m_Board;
};
