#include "ide/settings/ProjectSettingsWindowKelpB.h"

TForm_ProjectSettingsWindowKelpB *Form_ProjectSettingsWindowKelpB = nullptr;

TForm_ProjectSettingsWindowKelpB::TForm_ProjectSettingsWindowKelpB() {
    setWindowTitle("Form_ProjectSettingsWindowKelpB");
    resize(979, 563);
}
