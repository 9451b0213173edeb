#pragma once

#include "platform/controls/Form.h"

// The project settings window for chips of the Gyra series. These chips have no settings yet.
class TForm_ProjectSettingsWindowKelpB : public TForm {
    Q_OBJECT
public:
    TForm_ProjectSettingsWindowKelpB();
};
extern TForm_ProjectSettingsWindowKelpB *Form_ProjectSettingsWindowKelpB;
