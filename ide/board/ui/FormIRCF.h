#pragma once

#include "platform/controls/Form.h"

#include <functional>

class QLabel;
class QPushButton;

// The message window for the calibration of the oscillator.
class TFormIRCF : public TForm {
    Q_OBJECT
public:
    TFormIRCF();
    // Shows that the oscillator is being calibrated until calibrate() returns. If it returns true, then shows
    // that the calibration was successful, and waits for OK.
    void CalculateBestIRCF(const std::function<bool()> &calibrate);

    QLabel *Label_meg;
    QPushButton *ButOk;
};
extern TFormIRCF *FormIRCF;
