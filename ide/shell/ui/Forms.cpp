#include "ide/shell/ui/Forms.h"

#include "ide/board/ui/FormIRCF.h"
#include "ide/build/ui/MakeLibrary.h"
#include "ide/editor/ui/FindAndReplaceWindow.h"
#include "ide/editor/ui/FindWindow.h"
#include "ide/editor/ui/GotoWindow.h"
#include "ide/emulator/ui/SelectTargetDev.h"
#include "ide/production/ui/ProgramRequestForm.h"
#include "ide/production/ui/QtpQueryDlg.h"
#include "ide/production/ui/QueryHexFile.h"
#include "ide/project/ui/Directories.h"
#include "ide/project/ui/InterruptFun.h"
#include "ide/project/ui/NewProjectWindow.h"
#include "ide/project/ui/RemoveFromProject.h"
#include "ide/settings/ui/OptionsWindow.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpB.h"
#include "ide/shell/ui/AboutWindow.h"
#include "ide/texts/ui/ConfirmWindow.h"
#include "ide/texts/ui/MessageWindow.h"
#include "ide/texts/ui/YesNoWindow.h"
#include "ide/updates/ui/DlgQuery.h"
#include "ide/updates/ui/DlgWebUpdateList.h"
#include "ide/variables/ui/EQUWatchSelectData.h"
#include "ide/variables/ui/SelectDataDialog.h"
#include "ide/variables/ui/WatchVarDlg.h"

std::vector<std::unique_ptr<QWidget>> CreateForms() {
    std::vector<std::unique_ptr<QWidget>> forms;
    auto create = [&]<class TForm>(TForm *&form) { forms.emplace_back(form = new TForm); };
    create(Form_NewProjectWindow);
    create(Form_GotoWindow);
    create(Form_AboutWindow);
    create(Form_RemoveFromProject);
    create(Form_FindWindow);
    create(Form_FindAndReplaceWindow);
    create(Form_ConfirmWindow);
    create(Form_YesNoWindow);
    create(Form_ProjectSettingsWindowKelpA);
    create(Form_ProjectSettingsWindowKelpB);
    create(Form_OptionsWindow);
    create(Form_Directories);
    create(Form_MessageWindow);
    create(Form_MakeLibrary);
    create(Frm_InterruptFun);
    create(FormSelectTargetDev);
    create(FormIRCF);
    create(WatchVarDlg);
    create(Form_EQUWatchSelectData);
    create(Form_SelectDataDialog);
    create(Form_ProgramRequestForm);
    create(Form_QueryHexFile);
    create(DlgQuery);
    create(DlgWebUpdateList);
    create(QtpQueryForm);
    return forms;
}
