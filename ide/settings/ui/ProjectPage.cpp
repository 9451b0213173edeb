// Part of TForm_ProjectSettingsWindowKelpA: the page "Project".

#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"

#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Numbers.h"
#include "platform/controls/RadioGroup.h"

#include <QCheckBox>
#include <QVBoxLayout>

void TForm_ProjectSettingsWindowKelpA::CreateProjectPage() {
    TabSheet_Project = new QWidget;
    StkPtrGroup = new TRadioGroup(4, {"0", "1 Byte", "2 Bytes", "4 Bytes"});
    cb_ShowStackMsg = new QCheckBox;
    DataRomSize = new TRadioGroup(2);
    auto *rows = new QVBoxLayout(TabSheet_Project);
    for (QWidget *control : QList<QWidget *>{StkPtrGroup, cb_ShowStackMsg, DataRomSize})
        rows->addWidget(control);
    rows->addStretch();
}

// Returns the address range of the data ROM, which is the last part of the ROM.
static QString DataRomRange(const TConfigObject &chip, int size) {
    if (size == 0) return GetLangMessage(g_iLanguage, txNone);
    return HexText(chip.RomSize - size, 4) + "~" + HexText(chip.RomSize - 1, 4);
}

void TForm_ProjectSettingsWindowKelpA::ShowProjectOptions() {
    const TProjectManager &project = *m_Context.Project;
    StkPtrGroup->setVisible(project.m_Compiler == "C");
    StkPtrGroup->SetItemIndex(project.m_StkPtrSize == 4 ? 3 : project.m_StkPtrSize);
    cb_ShowStackMsg->setChecked(project.m_StackWarnMsg == 1);

    QStringList ranges;
    for (const IAPItem &item : Chip().IapSizeSel.Items)
        ranges << DataRomRange(Chip(), item.Size);
    DataRomSize->SetItems(ranges);
    DataRomSize->SetItemIndex(project.m_DataROMSize);
    DataRomSize->setVisible(Chip().DataROM == 1);
}

// If a group of buttons is hidden, the corresponding option of the project does not change.
void TForm_ProjectSettingsWindowKelpA::StoreProjectOptions() {
    TProjectManager &project = *m_Context.Project;
    auto chosen = [](const TRadioGroup &group) { return group.isHidden() ? -1 : group.ItemIndex(); };
    if (const int size = chosen(*StkPtrGroup); size >= 0) project.m_StkPtrSize = size == 3 ? 4 : size;
    if (const int size = chosen(*DataRomSize); size >= 0) project.m_DataROMSize = size;
    project.m_StackWarnMsg = cb_ShowStackMsg->isChecked();
}
