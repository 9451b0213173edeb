#pragma once

#include "platform/controls/Form.h"

// The settings window of the second chip family, which has no settings yet.
class TForm_ProjectSettingsWindowKelpB : public TForm {
    Q_OBJECT
public:
    TForm_ProjectSettingsWindowKelpB();
};
extern TForm_ProjectSettingsWindowKelpB *Form_ProjectSettingsWindowKelpB;
