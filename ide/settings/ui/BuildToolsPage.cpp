// Part of TForm_ProjectSettingsWindowKelpA: the page "Build Tools".

#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"

#include "ide/chip/ChipFamily.h"
#include "ide/picc/PiccSearch.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Paths.h"
#include "platform/controls/RadioGroup.h"

#include <QComboBox>
#include <QDir>
#include <QFileInfo>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QRadioButton>
#include <QTabWidget>

using T = TForm_ProjectSettingsWindowKelpA;

// The optimisation options of the external C compiler. The project stores the text in Value.
static const struct {
    QRadioButton *T::*Button;
    const char *Caption, *Value;
} Optimisations[] = {
    {&T::RadioButton_OPT_NONE, "--OPT=NONE", "none"},
    {&T::RadioButton_OPT_Default, "--OPT=DEFAULT", "default"},
    {&T::RadioButton_OPT_Default_WOasm, "--OPT=DEFAULT,-asm", "default,-asm"},
    {&T::RadioButton_OPT_All, "--OPT=all", "all"},
    {&T::RadioButton_OPT_Speed, "--OPT=speed", "speed"},
    {&T::RadioButton_OPT_Space, "--OPT=space", "space"},
    {&T::RadioButton_OTP_Debug, "--OPT=debug", "debug"},
    {&T::RadioButton_OPT_Asmfile, "--OPT=asmfile", "asmfile"},
    {&T::RadioButton_OTP_Other, "Other --OPT", ""}, // the user enters the value next to this button
};

enum TToolSuite { OwnTools, PiccTools };

void T::CreateBuildToolsPage() {
    TabSheet_BuildTools = new QWidget;
    GroupBox_BuildTools = new QGroupBox;
    Label_SelecteToolsuite = new QLabel;
    ComboBox_SelectToolsuite = new QComboBox;
    CheckListBox1_ToolsuiteContents = new QListWidget;
    Label_ToolLocatin = new QLabel;
    Edit_PICCToolPath = new QLineEdit;
    Button_PathBrowser = new QPushButton;
    Edit_PICC_Parameter = new QLineEdit("--opt=default,+asm,-asmfile,-speed,+space,-debug,9");
    RadioGroup_double = new TRadioGroup(2, {"24-bit format", "32-bit format"});

    ComboBox_SelectToolsuite->addItems({"Fenncc Toolsuite", "HI-TECH PICC Toolsuite"});
    CheckListBox1_ToolsuiteContents->setEnabled(false); // this list only shows information
    CheckListBox1_ToolsuiteContents->setFixedHeight(
        3 * CheckListBox1_ToolsuiteContents->fontMetrics().height() + 8);
    Edit_PICC_Parameter->setAccessibleName("Other --OPT");
    Edit_PICCToolPath->setReadOnly(true);
    Edit_PICCToolPath->setPlaceholderText("Selete PICC Tool Path");

    auto *options = new QGridLayout;
    int index = 0;
    for (const auto &[button, caption, value] : Optimisations) {
        this->*button = new QRadioButton(caption);
        options->addWidget(this->*button, index / 4, index % 4);
        connect(this->*button, &QRadioButton::toggled, this, &T::EnableBuildTools);
        ++index;
    }
    options->addWidget(Edit_PICC_Parameter, 2, 1, 1, 3);
    RadioButton_OPT_Default->setChecked(true);

    auto *grid = new QGridLayout(GroupBox_BuildTools);
    grid->addWidget(Label_SelecteToolsuite, 0, 0);
    grid->addWidget(ComboBox_SelectToolsuite, 0, 1, 1, 2);
    grid->addWidget(CheckListBox1_ToolsuiteContents, 1, 1, 1, 2);
    grid->addWidget(Label_ToolLocatin, 2, 0);
    grid->addWidget(Edit_PICCToolPath, 2, 1);
    grid->addWidget(Button_PathBrowser, 2, 2);
    grid->addLayout(options, 3, 0, 1, 3);
    grid->addWidget(RadioGroup_double, 4, 0, 1, 3);
    auto *rows = new QVBoxLayout(TabSheet_BuildTools);
    rows->addWidget(GroupBox_BuildTools);
    rows->addStretch();

    connect(ComboBox_SelectToolsuite, &QComboBox::activated, this, [this](int suite) {
        m_Context.Project->m_ToolSuite = suite == OwnTools ? "Fenncc" : "PICC";
        SelecteToolsuiteChangeItem();
    });
    connect(Button_PathBrowser, &QPushButton::clicked, this, &T::Button_PathBrowserClick);
}

// Returns true if the project uses the external C compiler, which only supports banked chips.
bool T::HasBuildTools() const {
    return m_Context.Project->m_Compiler == "PICC" && IsBankedChip(m_Word.MappedChip());
}

void T::LoadBuildToolSettings() {
    const TProjectManager &project = *m_Context.Project;
    PageControl_ProjectSetting->setTabEnabled(PageControl_ProjectSetting->indexOf(TabSheet_BuildTools),
                                              HasBuildTools());
    RadioGroup_double->SetItemIndex(QStringList({"24", "32"}).indexOf(project.m_PiccDOUBLE));
    ComboBox_SelectToolsuite->setCurrentIndex(project.m_ToolSuite == "Fenncc" ? OwnTools : PiccTools);

    const QString wanted = project.m_PiccOPT.isEmpty() ? "default" : project.m_PiccOPT;
    QRadioButton *chosen = RadioButton_OTP_Other;
    for (const auto &[button, caption, value] : Optimisations)
        if (wanted == value) chosen = this->*button;
    if (chosen == RadioButton_OTP_Other) Edit_PICC_Parameter->setText(wanted.trimmed());
    chosen->setChecked(true);
    SelecteToolsuiteChangeItem();
}

void T::StoreBuildToolSettings() {
    if (!HasBuildTools()) return;
    TProjectManager &project = *m_Context.Project;
    if (const int width = RadioGroup_double->ItemIndex(); width >= 0)
        project.m_PiccDOUBLE = width == 0 ? "24" : "32";
    project.m_ToolSuite = ComboBox_SelectToolsuite->currentIndex() == OwnTools ? "Fenncc" : "PICC";
    for (const auto &[button, caption, value] : Optimisations)
        if ((this->*button)->isChecked())
            project.m_PiccOPT = *value ? value : Edit_PICC_Parameter->text().trimmed();
}

// Returns the path of the external compiler. If it does not exist, returns the path from the project, so that
// the user sees what is wrong.
static QString CompilerOf(const TProjectManager &project) {
    const QString program = FindPicc(project.m_PiccPath);
    return program.isEmpty() ? project.m_PiccPath.GetFileName(0) : program;
}

void T::SelecteToolsuiteChangeItem() {
    const bool isOwn = ComboBox_SelectToolsuite->currentIndex() == OwnTools;
    CheckListBox1_ToolsuiteContents->clear();
    CheckListBox1_ToolsuiteContents->addItems(
        isOwn ? QStringList{"0. Compiler (fenncc.exe/fennasm.exe)", "0. linker (fennlink.exe)"}
              : QStringList{"1. Compiler (picc.exe)", "1. linker (fennasm.exe/fennlink.exe)"});
    Edit_PICCToolPath->setText(QDir::toNativeSeparators(CompilerOf(*m_Context.Project)));
    EnableBuildTools();
}

void T::EnableBuildTools() {
    const bool isPicc = ComboBox_SelectToolsuite->currentIndex() == PiccTools;
    for (const auto &[button, caption, value] : Optimisations)
        (this->*button)->setEnabled(isPicc);
    for (QWidget *control : QList<QWidget *>{Edit_PICCToolPath, Button_PathBrowser, RadioGroup_double})
        control->setEnabled(isPicc);
    Edit_PICC_Parameter->setEnabled(isPicc && RadioButton_OTP_Other->isChecked());
}

static void PutFirst(QStringList &list, const QString &entry) {
    list.removeAll(entry);
    list.prepend(entry);
}

void T::Button_PathBrowserClick() {
    const QString file = AskForFile({.Caption = Label_ToolLocatin->text(),
                                     .Folder = FolderOf(CompilerOf(*m_Context.Project)),
                                     .Filters = "All files (*.*);;Excution files (*.exe)"});
    if (file.isEmpty()) return;
    if (!QFileInfo::exists(file)) {
        ShowMessageBox({}, "Error! file does not exist !");
        return;
    }
    PutFirst(*m_Context.ExternalCompilers, file);
    PutFirst(m_Context.Project->m_PiccPath, file);
    SelecteToolsuiteChangeItem();
    for (int i = 0; i < CheckListBox1_ToolsuiteContents->count(); ++i)
        CheckListBox1_ToolsuiteContents->item(i)->setCheckState(Qt::Checked);
}
