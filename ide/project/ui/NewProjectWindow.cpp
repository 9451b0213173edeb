#include "ide/project/ui/NewProjectWindow.h"

#include "ide/project/ui/InterruptFun.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/Notice.h"
#include "ide/texts/ui/FormParts.h"
#include "ide/texts/ui/Messages.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDir>
#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalBlocker>

TForm_NewProjectWindow *Form_NewProjectWindow = nullptr;

static QString Message(int text) { return GetLangMessage(g_iLanguage, text); }

TForm_NewProjectWindow::TForm_NewProjectWindow()
    : ComboBox_ChipCategory(new QComboBox), EditSearch(new QLineEdit), ICList(new QListWidget),
      Label1(new QLabel), ICDescription(new QListWidget), Label_NewProjectSelectProjectType(new QLabel),
      RadioButton_ASM(new QRadioButton), RadioButton_C(new QRadioButton), Label_NewProjectName(new QLabel),
      Edit_NewProjectName(new QLineEdit), Label_NewProjectLocation(new QLabel),
      Edit_NewProjectLocation(new QLineEdit), Button_NewProjectBrowseLocation(new QPushButton),
      CheckBox_CreateProjectFolder(new QCheckBox), Label_NewProjectFolder(new QLabel),
      Edit_NewProjectFolderShow(new QLineEdit), Chk_MainFunction(new QCheckBox), Lab_FileName(new QLabel),
      Edit_FileName(new QLineEdit), But_MainFile(new QPushButton("...")),
      Chk_InterruptFunction(new QCheckBox), But_Detail(new QPushButton), Button_NewProjectOK(new QPushButton),
      Button_NewProjectCancel(new QPushButton) {
    CheckBox_CreateProjectFolder->setChecked(true);
    Chk_MainFunction->setChecked(true);
    RadioButton_ASM->setChecked(true);
    LayOut();
    Connect();
    SetBrand({});
}

void TForm_NewProjectWindow::LayOut() {
    // The Tab key skips these two fields, because they only show information.
    ICDescription->setFocusPolicy(Qt::NoFocus);
    ICDescription->setSelectionMode(QAbstractItemView::NoSelection);
    ICDescription->setWordWrap(true);
    ICDescription->setFixedHeight(90);
    Edit_NewProjectFolderShow->setReadOnly(true);
    Edit_NewProjectFolderShow->setFocusPolicy(Qt::NoFocus);

    auto *chips = new QVBoxLayout;
    chips->setSpacing(8);
    chips->addWidget(Label_ChipCategory = new QLabel);
    Label_ChipCategory->hide(); // only screen readers need it, as the name of the combo box
    for (QWidget *control : QList<QWidget *>{ComboBox_ChipCategory, EditSearch, ICList})
        chips->addWidget(control);

    auto *types = new QHBoxLayout;
    types->addWidget(RadioButton_ASM);
    types->addWidget(RadioButton_C);
    types->addStretch();

    auto *grid = new QGridLayout;
    grid->setSpacing(8);
    int row = 0;
    grid->addWidget(Label1, row++, 0, 1, 3);
    grid->addWidget(ICDescription, row++, 0, 1, 3);
    grid->addWidget(Label_NewProjectSelectProjectType, row++, 0, 1, 3);
    grid->addLayout(types, row++, 0, 1, 3);
    grid->addWidget(Label_NewProjectName, row, 0);
    grid->addWidget(Edit_NewProjectName, row++, 1, 1, 2);
    grid->addWidget(Label_NewProjectLocation, row, 0);
    grid->addWidget(Edit_NewProjectLocation, row, 1);
    grid->addWidget(Button_NewProjectBrowseLocation, row++, 2);
    grid->addWidget(CheckBox_CreateProjectFolder, row++, 1, 1, 2);
    grid->addWidget(Label_NewProjectFolder, row, 0);
    grid->addWidget(Edit_NewProjectFolderShow, row++, 1, 1, 2);
    grid->addWidget(Chk_MainFunction, row++, 1, 1, 2);
    grid->addWidget(Lab_FileName, row, 0);
    grid->addWidget(Edit_FileName, row, 1);
    grid->addWidget(But_MainFile, row++, 2);
    grid->addWidget(Chk_InterruptFunction, row, 1);
    grid->addWidget(But_Detail, row++, 2);
    grid->setRowStretch(row, 1);

    auto *columns = new QHBoxLayout;
    columns->setSpacing(16);
    columns->addLayout(chips, 2);
    columns->addLayout(grid, 5);
    auto *rows = new QVBoxLayout(this);
    rows->addLayout(columns);
    rows->addLayout(ButtonRow({Button_NewProjectOK, Button_NewProjectCancel}));
    resize(760, 480);

    for (QWidget *control : QList<QWidget *>{Chk_InterruptFunction, But_Detail}) {
        QSizePolicy policy = control->sizePolicy();
        policy.setRetainSizeWhenHidden(true);
        control->setSizePolicy(policy);
    }
}

void TForm_NewProjectWindow::Connect() {
    using T = TForm_NewProjectWindow;
    connect(ComboBox_ChipCategory, &QComboBox::activated, this, &T::ComboBox_ChipCategoryChange);
    connect(EditSearch, &QLineEdit::textEdited, this, &T::EditSearchChange);
    connect(ICList, &QListWidget::currentRowChanged, this, &T::ICListClick);
    connect(RadioButton_C, &QRadioButton::toggled, this, &T::ProjectTypeChange);
    connect(Edit_NewProjectName, &QLineEdit::textChanged, this, &T::ShowFolder);
    connect(Edit_NewProjectLocation, &QLineEdit::textEdited, this, &T::LocationEdited);
    connect(Edit_NewProjectLocation, &QLineEdit::textChanged, this, &T::ShowFolder);
    connect(CheckBox_CreateProjectFolder, &QCheckBox::toggled, this, &T::ShowFolder);
    connect(Chk_MainFunction, &QCheckBox::toggled, this, &T::UpdateOptions);
    connect(Chk_InterruptFunction, &QCheckBox::toggled, this, &T::UpdateOptions);
    connect(Button_NewProjectBrowseLocation, &QPushButton::clicked, this,
            &T::Button_NewProjectBrowseLocationClick);
    connect(But_MainFile, &QPushButton::clicked, this, &T::But_MainFileClick);
    connect(But_Detail, &QPushButton::clicked, this, &T::But_DetailClick);
    connect(Button_NewProjectOK, &QPushButton::clicked, this, &T::Button_NewProjectOKClick);
    connect(Button_NewProjectCancel, &QPushButton::clicked, this, &T::reject);
}

// Fills the list of chip categories. "All" comes last for our own brand, and first for other brands.
// ShowLanguage() relies on this order.
void TForm_NewProjectWindow::SetBrand(const TUiProcess &ui) {
    m_Ui = ui;
    RadioButton_C->setVisible(ui.SupportCProject);
    ComboBox_ChipCategory->clear();
    if (ui.IsOwnBrand)
        ComboBox_ChipCategory->addItems(
            {"Corvo Series", "Brant Series", "Dorsa Series", "Holt Series", "Jolo Series", "All"});
    else
        ComboBox_ChipCategory->addItems(QStringList("All") + ui.SeriesNames);
}

void TForm_NewProjectWindow::ShowLanguage() {
    ShowTexts(m_ProjectMode ? GetLangNewProjectDialog : GetLangNewLibraryDialog,
              {this, Label_NewProjectSelectProjectType, RadioButton_ASM, RadioButton_C, Label_NewProjectName,
               Label_NewProjectLocation, Label_NewProjectFolder, Button_NewProjectBrowseLocation,
               Button_NewProjectOK, Button_NewProjectCancel, CheckBox_CreateProjectFolder, Chk_MainFunction,
               Lab_FileName, Chk_InterruptFunction, But_Detail});
    Label1->setText(GetLangChipChoice(g_iLanguage, 0));
    EditSearch->setPlaceholderText(GetLangChipChoice(g_iLanguage, 1));
    EditSearch->setAccessibleName(GetLangChipChoice(g_iLanguage, 1));
    Label_ChipCategory->setText(GetLangChipChoice(g_iLanguage, 4));
    ICList->setAccessibleName(GetLangChipChoice(g_iLanguage, 5));
    ComboBox_ChipCategory->setItemText(m_Ui.IsOwnBrand ? ComboBox_ChipCategory->count() - 1 : 0,
                                       Message(txAll));
}

void TForm_NewProjectWindow::FormShow() {
    ShowLanguage();
    Edit_NewProjectName->clear();
    Edit_NewProjectLocation->clear();
    RadioButton_ASM->setChecked(true);
    Chk_InterruptFunction->setChecked(false);
    ProjectTypeChange();

    m_ChipList.m_ChipList.clear();
    if (TUiProcess::ChipListPath().isEmpty())
        ShowMessageWindow(txCannotReadChipList);
    else
        m_ChipList.LoadChipListFile();
    if (!m_Ui.IsOwnBrand) ComboBox_ChipCategory->setCurrentIndex(0);
    ComboBox_ChipCategoryChange();
    Button_NewProjectOK->setDefault(true);
}

bool TForm_NewProjectWindow::FormShortCut(const QKeyEvent &key) {
    if (key.key() != Qt::Key_Down && key.key() != Qt::Key_Up) return TForm::FormShortCut(key);
    // Open the list of categories. Otherwise, the arrow key would immediately choose the next category, which
    // moves the keyboard focus to the list of chips.
    if (ComboBox_ChipCategory->hasFocus()) {
        ComboBox_ChipCategory->showPopup();
        return true;
    }
    if (!EditSearch->hasFocus()) return false;
    ICList->setFocus();
    return true;
}

void TForm_NewProjectWindow::ComboBox_ChipCategoryChange() {
    ListChips({});
    ICList->setFocus();
}

void TForm_NewProjectWindow::EditSearchChange() { ListChips(EditSearch->text()); }

void TForm_NewProjectWindow::ListChips(const QString &search) {
    {
        const QSignalBlocker quiet(ICList);
        ICList->clear();
        ICList->addItems(m_ChipList.Search(ComboBox_ChipCategory->currentText(), search, m_Ui));
        ICList->setCurrentRow(0);
    }
    ICListClick();
}

QString TForm_NewProjectWindow::SelectedChip() const {
    return ICList->currentItem() ? ICList->currentItem()->text() : QString();
}

void TForm_NewProjectWindow::ICListClick() {
    ICDescription->clear();
    ICDescription->addItems(m_ChipList.DescriptionOf(SelectedChip()));
    const bool assemblerOnly = IsAssemblerOnly(SelectedChip());
    RadioButton_C->setEnabled(!assemblerOnly);
    UpdateOptions();
    if (assemblerOnly && RadioButton_C->isChecked()) {
        RadioButton_ASM->setChecked(true);
        ShowNotice(GetLangChipChoice(g_iLanguage, 2));
    }
}

void TForm_NewProjectWindow::ProjectTypeChange() {
    Edit_FileName->setText(DefaultMainFile(RadioButton_ASM->isChecked()));
    UpdateOptions();
}

void TForm_NewProjectWindow::UpdateOptions() {
    const bool mainFile = Chk_MainFunction->isChecked();
    for (QWidget *control :
         QList<QWidget *>{Lab_FileName, Edit_FileName, But_MainFile, Chk_InterruptFunction})
        control->setEnabled(mainFile);

    const bool possible = m_ProjectMode && HasInterruptFunctions(m_Ui.EffectiveChipName(SelectedChip()));
    if (!possible) Chk_InterruptFunction->setChecked(false);
    Chk_InterruptFunction->setVisible(possible && RadioButton_C->isChecked());
    But_Detail->setVisible(possible && RadioButton_C->isChecked());
    But_Detail->setEnabled(mainFile && Chk_InterruptFunction->isChecked());
}

void TForm_NewProjectWindow::LocationEdited(const QString &text) {
    if (IsLastCharacterValid(text)) return;
    ShowNotice(GetLangChipChoice(g_iLanguage, 3));
    Edit_NewProjectLocation->setText(text.chopped(1));
}

void TForm_NewProjectWindow::ShowFolder() {
    Edit_NewProjectFolderShow->setText(QDir::toNativeSeparators(Entered().Folder()));
}

void TForm_NewProjectWindow::Button_NewProjectBrowseLocationClick() {
    const QString folder = AskForFile(
        {Message(txSelectDirectory), Edit_NewProjectLocation->text(), {}, {}, TFileQuestion::PickFolder});
    if (folder.isEmpty()) return;
    Edit_NewProjectLocation->setText(QDir::toNativeSeparators(folder));
    Edit_NewProjectLocation->setFocus(); // so that Enter clicks OK, not Browse
}

void TForm_NewProjectWindow::But_MainFileClick() {
    const bool assembler = RadioButton_ASM->isChecked();
    const QString file = AskForFile({Chk_MainFunction->text(),
                                     Edit_NewProjectLocation->text(),
                                     {},
                                     assembler ? "asm file (*.asm)" : "c file (*.c)"});
    if (!file.isEmpty()) Edit_FileName->setText(QDir::toNativeSeparators(CompleteMainFile(file, assembler)));
}

void TForm_NewProjectWindow::But_DetailClick() {
    if (SelectedChip().isEmpty()) return ShowMessageWindow(txSelectChip);
    Frm_InterruptFun->SetChipName(SelectedChip());
    Frm_InterruptFun->ShowModal();
}

TNewProject TForm_NewProjectWindow::Entered() const {
    TNewProject entered;
    entered.Chip = SelectedChip();
    entered.Name = Edit_NewProjectName->text().trimmed();
    entered.Location = QDir::fromNativeSeparators(Edit_NewProjectLocation->text().trimmed());
    entered.CreateFolder = CheckBox_CreateProjectFolder->isChecked();
    entered.IsAssembler = RadioButton_ASM->isChecked();
    entered.InsertMainFile = Chk_MainFunction->isChecked();
    entered.MainFile =
        CompleteMainFile(QDir::fromNativeSeparators(Edit_FileName->text()), entered.IsAssembler);
    if (!entered.IsAssembler && entered.InsertMainFile && Chk_InterruptFunction->isChecked())
        entered.Interrupts = Frm_InterruptFun->SelectedItems(entered.Chip);
    return entered;
}

QWidget *TForm_NewProjectWindow::ControlForError(int error) const {
    if (error == txSelectChip) return ICList;
    return error == txNoProjectLocation ? Edit_NewProjectLocation : Edit_NewProjectName;
}

void TForm_NewProjectWindow::Button_NewProjectOKClick() {
    const TNewProject entered = Entered();
    if (const int error = entered.Error(); error != txNone) {
        ShowMessageWindow(error);
        ControlForError(error)->setFocus();
        return;
    }
    if (AskOverwriteFile(entered.ProjectFile()) != mrYes) return Edit_NewProjectName->setFocus();
    Edit_FileName->setText(QDir::toNativeSeparators(entered.MainFile));
    m_NewProject = entered;
    Frm_InterruptFun->ResetSelection(); // the selection was for this project only
    accept();
}
