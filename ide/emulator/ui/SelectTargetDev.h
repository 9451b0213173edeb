#pragma once

#include "platform/controls/Form.h"

#include <array>

class QGroupBox;
class QPushButton;

// Which of the connected target devices the IDE works with.
class TFormSelectTargetDev : public TForm {
    Q_OBJECT
public:
    TFormSelectTargetDev();
    void ClearDevices();

    std::array<bool, 10> DeviceFlags;
    QGroupBox *RadioGroup_Device;
    QPushButton *Button_OK;
};
extern TFormSelectTargetDev *FormSelectTargetDev;
