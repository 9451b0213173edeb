// Part of TForm_ProjectSettingsWindowKelpA: the page with the options of the emulator board.

#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"

#include "ide/debugger/DebugState.h"
#include "ide/debugger/Target.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Notice.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/controls/RadioGroup.h"
#include "platform/controls/ValueListEditor.h"

#include <QDir>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

void TForm_ProjectSettingsWindowKelpA::CreateEvOptionsPage() {
    TabSheet_EVOptions = new QWidget;
    RadioGroup_EVPower = new QGroupBox;
    RadioButton_3V = new QRadioButton("3V");
    RadioButton_5V = new QRadioButton("5V");
    RadioGroup_IrcfSelection = new TRadioGroup;
    Button_CalculateBestIRCFValue = new QPushButton;
    ValueListEditor_TrimIRCF = new TValueListEditor;
    Label_BestIRCF = new QLabel;
    Label_BestSIRC = new QLabel;
    Button1 = new QPushButton("256-Level Report");
    Button1->hide();
    ValueListEditor_TrimIRCF->setAccessibleName("IRCF");

    auto *voltages = new QHBoxLayout(RadioGroup_EVPower);
    voltages->addWidget(RadioButton_3V);
    voltages->addWidget(RadioButton_5V);
    voltages->addStretch();
    auto *choices = new QVBoxLayout;
    choices->addWidget(RadioGroup_EVPower);
    choices->addWidget(RadioGroup_IrcfSelection);
    choices->addWidget(Button_CalculateBestIRCFValue, 0, Qt::AlignLeft);
    choices->addWidget(Label_BestIRCF);
    choices->addWidget(Label_BestSIRC);
    choices->addStretch();
    auto *columns = new QHBoxLayout(TabSheet_EVOptions);
    columns->addLayout(choices, 1);
    columns->addWidget(ValueListEditor_TrimIRCF, 1);
    columns->addWidget(Button1);

    connect(RadioButton_3V, &QRadioButton::clicked, this,
            [this] { ShowMessagesAndRefresh(m_Word.ChooseVoltage(sv3V)); });
    connect(RadioButton_5V, &QRadioButton::clicked, this,
            [this] { ShowMessagesAndRefresh(m_Word.ChooseVoltage(sv5V)); });
    connect(Button_CalculateBestIRCFValue, &QPushButton::clicked, this,
            [this] { OnCalculateBestIRCF(RadioGroup_IrcfSelection->ItemIndex()); });
    connect(Button1, &QPushButton::clicked, this, &TForm_ProjectSettingsWindowKelpA::Button1Click);
}

void TForm_ProjectSettingsWindowKelpA::LoadSupplyVoltageSetting() {
    const QString &stored = m_Context.Project->m_MainBoardSupplyVoltage;
    const bool only3V = Chip().EV_Voltage_5V == 0 && Chip().EV_Voltage_3V == 1;
    m_Word.SupplyVoltage = stored == "3V" || (stored != "5V" && only3V) ? sv3V : sv5V;
}

void TForm_ProjectSettingsWindowKelpA::ChooseDownloadVoltage() {
    LoadSupplyVoltageSetting();
    if (m_Word.SupplyVoltage == sv3V) return;
    TConfigurationWord shown = m_Word;
    (void)shown.Open(m_Context.Project->m_ConfigValue);
    m_Word.SupplyVoltage = shown.SupplyVoltage;
}

void TForm_ProjectSettingsWindowKelpA::ShowEvOptions() {
    RadioButton_5V->setEnabled(m_Word.CanChooseVoltage(sv5V));
    RadioButton_3V->setEnabled(m_Word.CanChooseVoltage(sv3V));
    const bool canCalibrate = OnCalculateBestIRCF && !SoftwareEmulatorMode && !TargetState.IsInRun() &&
                              Chip().TrimIRCFMethod != tmNone;
    Button_CalculateBestIRCFValue->setEnabled(canCalibrate);
    ValueListEditor_TrimIRCF->setVisible(canCalibrate);

    QStringList selections;
    for (const IRCFSelection &selection : Chip().IRCFSelections)
        selections << selection.Name;
    RadioGroup_IrcfSelection->SetItems(selections);
    RadioGroup_IrcfSelection->SetItemIndex(m_Context.Project->m_IRCFSelectionValue);
    RadioGroup_IrcfSelection->setVisible(Chip().HasIRCFSelection && !selections.isEmpty());
}

void TForm_ProjectSettingsWindowKelpA::StoreEvOptions() {
    TProjectManager &project = *m_Context.Project;
    project.m_MainBoardSupplyVoltage = m_Word.SupplyVoltage == sv3V ? "3V" : "5V";
    const int selection = RadioGroup_IrcfSelection->ItemIndex();
    if (RadioGroup_IrcfSelection->isHidden() || selection < 0) return;
    project.m_IRCFSelectionValue = selection;
    project.m_IRCFSelectionName = RadioGroup_IrcfSelection->ItemText();
}

// ---- the calibration

void TForm_ProjectSettingsWindowKelpA::ClearTrimIRCF() {
    ValueListEditor_TrimIRCF->SetTitles("IRCF", "Return Value");
    ValueListEditor_TrimIRCF->Clear();
    Label_BestIRCF->clear();
    Label_BestSIRC->clear();
}

void TForm_ProjectSettingsWindowKelpA::SetIrcOutputByVoltage(TTarget &target) {
    if (!target.SetOscillatorOutput(OscillatorOutput(Chip(), m_Word.ConfigValue, m_Word.SupplyVoltage)))
        ShowNotice("Fail to FalxDLL_HalvoICE_IRC_OUT!");
}

// Writes a file with the frequency that the calibration has measured for each trim value.
void TForm_ProjectSettingsWindowKelpA::Button1Click() {
    const QString path = m_Context.Project->AbsolutePath("DEBUGFILE/Trim256Level.txt");
    QString report;
    for (int trim = 0; trim < 256; ++trim) {
        const QString key = HexText(trim, 4);
        report += key + "\t" + ValueListEditor_TrimIRCF->Value("0x" + key).mid(2) + "\n";
    }
    ShowMessageBox({}, WriteFile(path, report.toUtf8()) ? "Output file:" + QDir::toNativeSeparators(path)
                                                        : "Can not creat file.");
}
