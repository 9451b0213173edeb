#pragma once

#include "platform/controls/Form.h"

class TConfigObject;

// The settings window of the second chip family, which has no settings yet.
class TForm_ProjectSettingsWindowKelpB : public TForm {
    Q_OBJECT
public:
    TForm_ProjectSettingsWindowKelpB();
    void SetConfigObject(TConfigObject *config) { m_ConfigObject = config; }

private:
    TConfigObject *m_ConfigObject = nullptr;
};
extern TForm_ProjectSettingsWindowKelpB *Form_ProjectSettingsWindowKelpB;
