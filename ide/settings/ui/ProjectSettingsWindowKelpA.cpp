#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/UiProcess.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Notice.h"
#include "ide/texts/ui/FormParts.h"
#include "ide/texts/ui/YesNoWindow.h"
#include "platform/Paths.h"
#include "platform/controls/PageControl.h"
#include "platform/controls/RadioGroup.h"

#include <QCheckBox>
#include <QGroupBox>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QTabWidget>
#include <QVBoxLayout>

TForm_ProjectSettingsWindowKelpA *Form_ProjectSettingsWindowKelpA = nullptr;

TForm_ProjectSettingsWindowKelpA::TForm_ProjectSettingsWindowKelpA()
    : PageControl_ProjectSetting(new QTabWidget), btnDefault(new QPushButton),
      Button_UpgradeToCode(new QPushButton), Button_OK(new QPushButton), Button_Cancel(new QPushButton) {
    CreateConfigurationPage();
    CreateDirectoriesPage();
    CreateCompilerPage();
    CreateEvOptionsPage();
    CreateProjectPage();
    CreateBuildToolsPage();
    QTabWidget &pages = *PageControl_ProjectSetting;
    for (QWidget *page : {TabSheet_Config, TabSheet_Directories, TabSheet_Compiler, TabSheet_EVOptions,
                          TabSheet_Project, TabSheet_BuildTools})
        pages.addTab(page, QString());
    pages.setTabText(pages.indexOf(TabSheet_Compiler), "Compiler");
    SetPageVisible(pages, TabSheet_Compiler, false);

    auto *buttons = new QHBoxLayout;
    buttons->addWidget(btnDefault);
    buttons->addWidget(Button_UpgradeToCode);
    buttons->addLayout(ButtonRow({Button_OK, Button_Cancel}), 1);
    auto *rows = new QVBoxLayout(this);
    rows->addWidget(&pages);
    rows->addLayout(buttons);
    resize(std::max(940, 66 * fontMetrics().height()), 600);
    // The Enter key should mean OK even after the user has pressed another button.
    for (QPushButton *button : findChildren<QPushButton *>())
        button->setAutoDefault(button == Button_OK || button == Button_Cancel);

    using T = TForm_ProjectSettingsWindowKelpA;
    connect(Button_OK, &QPushButton::clicked, this, &T::Button_OKClick);
    connect(Button_Cancel, &QPushButton::clicked, this, &T::Button_CancelClick);
    connect(btnDefault, &QPushButton::clicked, this, &T::btnDefaultClick);
    // Default resets the configuration word, and often the supply voltage as well. The user must see this.
    connect(&pages, &QTabWidget::currentChanged, this, [this] {
        // Qt would move the focus to "Upgrade To Code", and Space would press that button.
        if (focusWidget() == btnDefault) PageControl_ProjectSetting->setFocus();
        btnDefault->setEnabled(PageControl_ProjectSetting->currentWidget() == TabSheet_Config);
    });
    connect(Button_UpgradeToCode, &QPushButton::clicked, this, &T::Button_UpgradeToCodeClick);
}

const TConfigObject &TForm_ProjectSettingsWindowKelpA::Chip() const { return *m_Context.Chip->Config; }

void TForm_ProjectSettingsWindowKelpA::SetProject(const TSettingsContext &target) {
    m_Context = target;
    m_Word = {};
    UpgradeToCodeRequested = CalibrationDone = false;
    ClearTrimIRCF();
    if (const TProjectManager *project = target.Project) {
        const QString &chip = project->m_ChipType;
        m_Word = {Chip(), chip, target.Ui->EffectiveChipName(chip), project->m_Compiler == "PICC"};
        ChooseDownloadVoltage();
    }
    CreateConfigRows();
    PageControl_ProjectSetting->setCurrentWidget(TabSheet_Config);
}

void TForm_ProjectSettingsWindowKelpA::FormShow() {
    ApplyLanguage();
    ShowCompilerOptions(*m_Context.Options);
    TabSheet_DirectoriesShow();
    ShowProjectOptions();
    LoadSupplyVoltageSetting();
    LoadBuildToolSettings();
    CalibrationDone = false;
    m_Word.SecondConfigValue = m_Context.Project->m_TrimConfigValue;
    m_Word.BestIrcfOffset = std::max(m_Context.Project->m_BestIrcfValue, 0);
    ShowMessagesAndRefresh(m_Word.Open(m_Context.Project->m_ConfigValue));
    ShowEvOptions();
    Button_OK->setDefault(true);
}

void TForm_ProjectSettingsWindowKelpA::ApplyLanguage() {
    ShowTexts(GetLangProjectSettingsDialog, {nullptr,
                                             TabSheet_Config,
                                             nullptr,
                                             nullptr,
                                             nullptr,
                                             nullptr,
                                             nullptr,
                                             nullptr,
                                             nullptr,
                                             TabSheet_Directories,
                                             GroupBox_Directories,
                                             Label_IncludePath,
                                             Label_LibraryPath,
                                             TabSheet_EVOptions,
                                             RadioGroup_EVPower,
                                             Button_CalculateBestIRCFValue,
                                             nullptr,
                                             btnDefault,
                                             Button_OK,
                                             Button_Cancel,
                                             Button_UpgradeToCode});
    ShowTexts(GetLangProjectSettingsPages,
              {TabSheet_Project, TabSheet_BuildTools, RadioGroup_IrcfSelection, StkPtrGroup, cb_ShowStackMsg,
               DataRomSize, GroupBox_BuildTools, Label_SelecteToolsuite, Label_ToolLocatin,
               Button_PathBrowser, RadioGroup_double});
    CheckListBox1_ToolsuiteContents->setAccessibleName(Label_SelecteToolsuite->text());
    setWindowTitle(Caption());
}

QString TForm_ProjectSettingsWindowKelpA::Caption() const {
    if (!m_Context.Ui->GetMappedChip(m_Context.Project->m_ChipType).isEmpty()) return "Project Settings";
    static const std::pair<int, const char *> families[] = {
        {csBrant, "Brant"}, {csDorsa, "Dorsa"}, {csHolt, "Holt"}};
    QString caption = GetLangProjectSettingsDialog(g_iLanguage, 0);
    for (const auto &[series, family] : families)
        if (m_Context.Project->m_ChipSeries == series) caption.replace("Corvo", family);
    return caption;
}

void TForm_ProjectSettingsWindowKelpA::btnDefaultClick() {
    TCompilerOptions options = *m_Context.Options;
    options.LoadFromFile(ProgramFolder() + "CompilerDefault.ini");
    ShowCompilerOptions(options);
    ShowMessagesAndRefresh(m_Word.OpenDefault());
}

void TForm_ProjectSettingsWindowKelpA::StoreSettings() {
    StoreCompilerOptions();
    StoreProjectOptions();
    StoreEvOptions();
    StoreBuildToolSettings();
    TProjectManager &project = *m_Context.Project;
    const int trim = OscillatorTrim(Chip(), m_Word.ConfigValue);
    const bool isTrimChosen = trim != OscillatorTrim(Chip(), project.m_ConfigValue);
    project.m_ConfigValue = m_Word.ConfigValue;
    project.m_TrimConfigValue = m_Word.SecondConfigValue;
    if (isTrimChosen) project.m_BestIrcfValue = trim;
    if (CalibrationDone) project.m_BestIrcfValue = m_Word.BestIrcfOffset;
}

void TForm_ProjectSettingsWindowKelpA::ShowReminders() {
    const QString chip = m_Context.Project->m_ChipType, model = m_Context.Ui->EffectiveChipName(chip);
    const int is3V = m_Word.SupplyVoltage == sv3V;
    if (model == "Corvo15" || model == "Corvo16")
        ShowNotice(QString("Main Board Supply voltage = %1, please make sure register MODE3V[R0D.0] = %2 !")
                       .arg(is3V ? "3V" : "5V")
                       .arg(is3V));
    if (model == "Corvo53") ShowNotice("Note: " + chip + " don't recommend operating at Fsys = 8MHz.");
}

void TForm_ProjectSettingsWindowKelpA::Button_OKClick() {
    StoreSettings();
    ShowReminders();
    accept();
}

void TForm_ProjectSettingsWindowKelpA::Button_CancelClick() {
    for (const QString &notice : m_Word.NoticesAtCancel())
        ShowMessageBox(m_Context.Ui->ApTitle, notice);
    reject();
}

void TForm_ProjectSettingsWindowKelpA::reject() {
    // Restore the project's supply voltage, because downloads use the voltage from this window even while it
    // is closed.
    ChooseDownloadVoltage();
    TForm::reject();
}

void TForm_ProjectSettingsWindowKelpA::Button_UpgradeToCodeClick() {
    Form_YesNoWindow->SetMessage(
        g_iLanguage, GetLangMessage(g_iLanguage, txNotice),
        "This will upgrade configuration information to Main File Header, continue?");
    UpgradeToCodeRequested = Form_YesNoWindow->ShowModal() == mrYes;
    if (UpgradeToCodeRequested) Button_OKClick();
}
