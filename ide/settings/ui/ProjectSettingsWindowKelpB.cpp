#include "ide/settings/ui/ProjectSettingsWindowKelpB.h"

TForm_ProjectSettingsWindowKelpB *Form_ProjectSettingsWindowKelpB = nullptr;

TForm_ProjectSettingsWindowKelpB::TForm_ProjectSettingsWindowKelpB() {
    setWindowTitle("Gyra Settings");
    resize(979, 563);
}
