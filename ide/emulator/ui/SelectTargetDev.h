#pragma once

#include "platform/controls/Form.h"

#include <array>

class QGroupBox;
class QPushButton;

// A dialog in which the user selects one of the connected target devices.
class TFormSelectTargetDev : public TForm {
    Q_OBJECT
public:
    TFormSelectTargetDev();
    void ClearDevices();

    std::array<bool, 10> DeviceFlags; // one for each device slot
    QGroupBox *RadioGroup_Device;
    QPushButton *Button_OK;
};
extern TFormSelectTargetDev *FormSelectTargetDev;
