#pragma once

#include "platform/controls/Form.h"

#include <functional>

class QLabel;
class QPushButton;

// Tells that the oscillator is being calibrated, and that it is done.
class TFormIRCF : public TForm {
    Q_OBJECT
public:
    TFormIRCF();
    void CalculateBestIRCF(const std::function<bool()> &calibrate); // false: there is nothing to tell

    QLabel *Label_meg;
    QPushButton *ButOk;
};
extern TFormIRCF *FormIRCF;
