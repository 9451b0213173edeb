#pragma once

#include <QString>

class TForm_MainWindow;
class TIceBoard;

// Commands that calibrate the chip's oscillator on the emulator board.
class TCalibrationCommands {
public:
    explicit TCalibrationCommands(TForm_MainWindow &window);

    // Call this after a project has been opened. Offers to calibrate the oscillator if a board is connected
    // and the chip can be calibrated.
    void OfferIrcfCalibration();
    // Calibrates the oscillator, and writes the result to the project settings window. "frequency" is the
    // index of the desired frequency in the chip's IRCFSelections, or -1 for the default. If there is no
    // result, shows the reason and returns false.
    bool CalculateBestIRCF(int frequency);
    // Call this if the oscillator has been calibrated at 5V while the project settings window was open. The
    // board still has this supply voltage, even if the user has cancelled the window. This function never
    // raises the voltage, because the calibration may have failed with the board of another project, whose
    // circuit may need 3V.
    void RestoreSupplyVoltage();

private:
    QString Calibrate(int frequency);
    QString StartTrimProgram();
    bool CalibrateProject();

    TForm_MainWindow &m_Window;
    TIceBoard &m_Board;
};
