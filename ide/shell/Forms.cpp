#include "ide/shell/Forms.h"

#include "ide/board/FormIRCF.h"
#include "ide/build/MakeLibrary.h"
#include "ide/editor/FindAndReplaceWindow.h"
#include "ide/editor/FindWindow.h"
#include "ide/editor/GotoWindow.h"
#include "ide/emulator/SelectTargetDev.h"
#include "ide/production/ProgramRequestForm.h"
#include "ide/production/QtpQueryDlg.h"
#include "ide/production/QueryHexFile.h"
#include "ide/project/Directories.h"
#include "ide/project/InterruptFun.h"
#include "ide/project/NewProjectWindow.h"
#include "ide/project/RemoveFromProject.h"
#include "ide/settings/OptionsWindow.h"
#include "ide/settings/ProjectSettingsWindowKelpA.h"
#include "ide/settings/ProjectSettingsWindowKelpB.h"
#include "ide/shell/AboutWindow.h"
#include "ide/texts/ConfirmWindow.h"
#include "ide/texts/MessageWindow.h"
#include "ide/texts/YesNoWindow.h"
#include "ide/updates/DlgQuery.h"
#include "ide/updates/DlgWebUpdateList.h"
#include "ide/variables/EQUWatchSelectData.h"
#include "ide/variables/SelectDataDialog.h"
#include "ide/variables/WatchVarDlg.h"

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
