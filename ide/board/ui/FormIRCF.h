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
    // Shows a message that the oscillator is being calibrated, and calls calibrate(). If calibrate() returns
    // true, reports that the calibration was successful, and waits until the user presses OK.
    void CalculateBestIRCF(const std::function<bool()> &calibrate);

    QLabel *Label_meg;
    QPushButton *ButOk;
};
extern TFormIRCF *FormIRCF;
