#include "ide/emulator/ui/SelectTargetDev.h"

#include <QGroupBox>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

TFormSelectTargetDev *FormSelectTargetDev = nullptr;

TFormSelectTargetDev::TFormSelectTargetDev()
    : RadioGroup_Device(new QGroupBox("Please select target connecting device")),
      Button_OK(new QPushButton("OK")) {
    setWindowTitle("ZentraIDE Device Selection");
    RadioGroup_Device->setMinimumSize(245, 112);
    auto *rows = new QVBoxLayout(this);
    rows->addWidget(RadioGroup_Device, 1);
    rows->addWidget(Button_OK, 0, Qt::AlignRight);
    ClearDevices();
}

void TFormSelectTargetDev::ClearDevices() {
    DeviceFlags.fill(false);
    qDeleteAll(RadioGroup_Device->findChildren<QRadioButton *>());
}
