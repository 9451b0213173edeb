#include "ide/production/ui/ProgramRequestForm.h"

#include "ide/production/PackageRequest.h"
#include "ide/production/ui/OfferDocument.h"
#include "ide/texts/ui/FormParts.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Paths.h"
#include "platform/controls/Color.h"
#include "platform/controls/Memo.h"
#include "platform/controls/RadioGroup.h"

#include <QButtonGroup>
#include <QDir>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>

TForm_ProgramRequestForm *Form_ProgramRequestForm = nullptr;

// Returns the captions for other brands. The indexes are the same as in GetLangPackageRequestForm().
static QString OtherBrandsText(quint32, int index) {
    static const char *const texts[] = {"Program Request Form",
                                        "* IC Serial No: ",
                                        "* Package Type: ",
                                        "* Program Name: ",
                                        "Name :",
                                        "Contact Person :",
                                        "Contact Number",
                                        "* Write Amount: ",
                                        "* Checksum: ",
                                        "Application :",
                                        "* TTP",
                                        "System Config (Options): ",
                                        "Serial Number Programming: ",
                                        "Yes",
                                        "No",
                                        "S/N Length (Hex): ",
                                        "S/N Start Address (Hex): ",
                                        "Start Serial NO (Hex): ",
                                        "S/N Amount (Hex): ",
                                        "Direction (MSB in): ",
                                        "Low Byte",
                                        "High Byte",
                                        "Default",
                                        "Create",
                                        "Close",
                                        "* Protection",
                                        "1 (1st time writing)",
                                        "0 (2nd time writing)",
                                        "1 (not protected)",
                                        "0 (protected)",
                                        "* Customer Information",
                                        "(Please input the voltage range)",
                                        "* Required Field"};
    return texts[index];
}

static QString Colored(const char *color) { return "color: " + ShownText(QColor(color)).name(); }

static QLineEdit *ReadOnlyEdit() {
    auto *edit = new QLineEdit;
    edit->setReadOnly(true);
    edit->setStyleSheet(Colored("gray"));
    return edit;
}

static QLabel *Note(const QString &text = {}, const QString &style = Colored("navy")) {
    auto *label = new QLabel(text);
    label->setStyleSheet(style);
    return label;
}

TForm_ProgramRequestForm::TForm_ProgramRequestForm()
    : Label_ChipName(new QLabel), Label_PackageType(new QLabel), Label_FileName(new QLabel),
      Label_Customer(new QLabel), Label_ContactWindowCustomer(new QLabel),
      Label_TelephoneCustomer(new QLabel), Label_ProgramAmount(new QLabel), Label_Checksum(new QLabel),
      Label_App(new QLabel), Label_AppNote(Note()), Label_ConfigOptions(new QLabel),
      Label_RequiredNote(Note({}, Colored("red") + "; font-weight: bold")), Edit_ChipName(ReadOnlyEdit()),
      Edit_PackageType(new QLineEdit), Edit_FileName(ReadOnlyEdit()), Edit_App(new QLineEdit),
      Edit_ProgramAmount(new QLineEdit), Edit_Checksum(new QLineEdit), Edit_Customer(new QLineEdit),
      Edit_ContactWindowCustomer(new QLineEdit), Edit_TelephoneCustomer(new QLineEdit),
      TTP_Selection(new TRadioGroup), Protection_Selection(new TRadioGroup), GroupBox_Customer(new QGroupBox),
      Memo_ConfigOptions(new TMemo), Button_Default(new QPushButton), Button_OK(new QPushButton),
      Button_Cancel(new QPushButton) {
    Memo_ConfigOptions->setReadOnly(true);
    Memo_ConfigOptions->setStyleSheet(Colored("gray"));
    Memo_ConfigOptions->setMinimumHeight(100);
    CreateSerialNumberGroup();
    for (QLineEdit *edit : {Edit_ChipName, Edit_PackageType})
        edit->setMinimumWidth(150); // also the minimum width of their columns

    auto *customer = new QGridLayout(GroupBox_Customer);
    const auto addPair = [](QGridLayout *grid, int row, int column, QWidget *label, QWidget *edit) {
        grid->addWidget(label, row, column);
        grid->addWidget(edit, row, column + 1);
    };
    addPair(customer, 0, 0, Label_Customer, Edit_Customer);
    addPair(customer, 1, 0, Label_ContactWindowCustomer, Edit_ContactWindowCustomer);
    addPair(customer, 1, 2, Label_TelephoneCustomer, Edit_TelephoneCustomer);

    auto *grid = new QGridLayout(this);
    grid->addWidget(Label_RequiredNote, 0, 0, 1, 5);
    addPair(grid, 1, 0, Label_ChipName, Edit_ChipName);
    addPair(grid, 1, 2, Label_PackageType, Edit_PackageType);
    grid->addWidget(Note("(Ex: DIP-20 300 mil/Dice)"), 1, 4);
    grid->addWidget(Label_FileName, 2, 0);
    grid->addWidget(Edit_FileName, 2, 1, 1, 4);
    grid->addWidget(Label_App, 3, 0);
    grid->addWidget(Edit_App, 3, 1, 1, 3);
    grid->addWidget(Label_AppNote, 3, 4);
    grid->addWidget(TTP_Selection, 4, 0, 2, 1);
    grid->addWidget(Protection_Selection, 4, 1, 2, 1);
    addPair(grid, 4, 2, Label_ProgramAmount, Edit_ProgramAmount);
    addPair(grid, 5, 2, Label_Checksum, Edit_Checksum);
    grid->addWidget(Note("(Ex: 3456H)"), 5, 4);
    grid->addWidget(GroupBox_Customer, 6, 0, 1, 5);
    grid->addWidget(Label_ConfigOptions, 7, 0, 1, 5);
    grid->addWidget(Memo_ConfigOptions, 8, 0, 1, 5);
    grid->addWidget(GroupBox_SerialNumberProgram, 9, 0, 1, 5);
    grid->addWidget(Button_Default, 10, 0, Qt::AlignLeft);
    grid->addLayout(ButtonRow({Button_OK, Button_Cancel}), 10, 1, 1, 4);
    grid->setColumnStretch(1, 1);
    grid->setColumnStretch(3, 1);
    Button_OK->setDefault(true);

    connect(Button_Default, &QPushButton::clicked, this, &TForm_ProgramRequestForm::Button_DefaultClick);
    connect(Button_OK, &QPushButton::clicked, this, &TForm_ProgramRequestForm::Button_OKClick);
    connect(Button_Cancel, &QPushButton::clicked, this, &TForm_ProgramRequestForm::reject);
}

void TForm_ProgramRequestForm::CreateSerialNumberGroup() {
    GroupBox_SerialNumberProgram = new QGroupBox;
    RadioButton_SerialNumberProgramYes = new QRadioButton;
    RadioButton_SerialNumberProgramNo = new QRadioButton;
    auto *choice = new QButtonGroup(this); // the buttons for the direction form a separate group
    choice->addButton(RadioButton_SerialNumberProgramYes);
    choice->addButton(RadioButton_SerialNumberProgramNo);
    Panel_SerialNumberProgram = new QWidget;
    RadioButton_DirectionLowByte = new QRadioButton;
    RadioButton_DirectionHighByte = new QRadioButton;
    Label_Direction = new QLabel;

    auto *panel = new QGridLayout(Panel_SerialNumberProgram);
    panel->setContentsMargins(0, 0, 0, 0);
    const struct {
        QLabel *&Label;
        QLineEdit *&Edit;
    } fields[] = {{Label_SNLength, Edit_SNLength},
                  {Label_SNStartAddress, Edit_SNStartAddress},
                  {Label_StartSerialNO, Edit_StartSerialNO},
                  {Label_SNAmount, Edit_SNAmount}};
    int index = 0;
    for (const auto &[label, edit] : fields) {
        panel->addWidget(label = new QLabel, index / 2, index % 2 * 2);
        panel->addWidget(edit = new QLineEdit, index / 2, index % 2 * 2 + 1);
        ++index;
    }
    panel->addWidget(Label_Direction, 2, 0);
    panel->addWidget(RadioButton_DirectionLowByte, 2, 1);
    panel->addWidget(RadioButton_DirectionHighByte, 2, 2, 1, 2);

    auto *rows = new QGridLayout(GroupBox_SerialNumberProgram);
    rows->addWidget(RadioButton_SerialNumberProgramYes, 0, 0);
    rows->addWidget(RadioButton_SerialNumberProgramNo, 0, 1);
    rows->addWidget(Panel_SerialNumberProgram, 1, 0, 1, 3);
    rows->setColumnStretch(2, 1);
    connect(RadioButton_SerialNumberProgramYes, &QRadioButton::toggled, Panel_SerialNumberProgram,
            &QWidget::setEnabled);
}

void TForm_ProgramRequestForm::SetSystemConfigValues(int protect, int reuse) {
    ConfigProtectValue = protect;
    ConfigReuseValue = reuse;
}

void TForm_ProgramRequestForm::FormShow() {
    SetLanguage();
    ResetFields();
}

void TForm_ProgramRequestForm::SetLanguage() {
    // The four texts without a control are the options of TTP_Selection and Protection_Selection.
    const TLanguageCategory text = IsOwnBrand ? GetLangPackageRequestForm : OtherBrandsText;
    ShowTexts(text, {this,
                     Label_ChipName,
                     Label_PackageType,
                     Label_FileName,
                     Label_Customer,
                     Label_ContactWindowCustomer,
                     Label_TelephoneCustomer,
                     Label_ProgramAmount,
                     Label_Checksum,
                     Label_App,
                     TTP_Selection,
                     Label_ConfigOptions,
                     GroupBox_SerialNumberProgram,
                     RadioButton_SerialNumberProgramYes,
                     RadioButton_SerialNumberProgramNo,
                     Label_SNLength,
                     Label_SNStartAddress,
                     Label_StartSerialNO,
                     Label_SNAmount,
                     Label_Direction,
                     RadioButton_DirectionLowByte,
                     RadioButton_DirectionHighByte,
                     Button_Default,
                     Button_OK,
                     Button_Cancel,
                     Protection_Selection,
                     nullptr,
                     nullptr,
                     nullptr,
                     nullptr,
                     GroupBox_Customer,
                     Label_AppNote,
                     Label_RequiredNote});
    TTP_Selection->SetItems({text(g_iLanguage, 26), text(g_iLanguage, 27)});
    Protection_Selection->SetItems({text(g_iLanguage, 28), text(g_iLanguage, 29)});
    QWidget *last = Edit_App; // Tab should reach the new buttons after this field
    for (const TRadioGroup *group : {TTP_Selection, Protection_Selection})
        for (QRadioButton *button : group->findChildren<QRadioButton *>()) {
            setTabOrder(last, button);
            last = button;
        }
}

void TForm_ProgramRequestForm::ResetFields() {
    for (QLineEdit *edit :
         {Edit_PackageType, Edit_App, Edit_ProgramAmount, Edit_Customer, Edit_ContactWindowCustomer,
          Edit_TelephoneCustomer, Edit_SNLength, Edit_SNStartAddress, Edit_StartSerialNO, Edit_SNAmount})
        edit->clear();
    RadioButton_SerialNumberProgramYes->setChecked(true);
    RadioButton_DirectionLowByte->setChecked(true);
    TTP_Selection->SetItemIndex(0);
    Protection_Selection->SetItemIndex(0);
    Edit_PackageType->setFocus();
}

void TForm_ProgramRequestForm::Button_DefaultClick() {
    Edit_PackageType->setText("SOP 14L");
    Edit_ProgramAmount->setText("10000pcs");
    Edit_Customer->setText("Cust_ABC");
    Edit_ContactWindowCustomer->setText("Alex Chen");
    Edit_TelephoneCustomer->setText("555-0100");
    Edit_SNLength->setText("1111");
    Edit_SNStartAddress->setText("2222");
    Edit_StartSerialNO->setText("3333");
    Edit_SNAmount->setText("4444");
}

TPackageRequest TForm_ProgramRequestForm::Request() const {
    TPackageRequest request;
    request.ChipName = Edit_ChipName->text();
    request.PackageType = Edit_PackageType->text();
    request.FileName = Edit_FileName->text();
    request.Application = Edit_App->text();
    request.WriteAmount = Edit_ProgramAmount->text();
    request.CheckSum = Edit_Checksum->text();
    request.Customer = Edit_Customer->text();
    request.Contact = Edit_ContactWindowCustomer->text();
    request.Telephone = Edit_TelephoneCustomer->text();
    request.ConfigOptions = Memo_ConfigOptions->toPlainText();
    request.Writing = {TTP_Selection->Items(), TTP_Selection->ItemIndex()};
    request.Protection = {Protection_Selection->Items(), Protection_Selection->ItemIndex()};
    if (RadioButton_SerialNumberProgramYes->isChecked())
        request.SerialNumbers = {Edit_SNLength->text(), Edit_SNStartAddress->text(),
                                 Edit_StartSerialNO->text(), Edit_SNAmount->text(),
                                 RadioButton_DirectionLowByte->isChecked()};
    request.ConfigProtectValue = ConfigProtectValue;
    request.ConfigReuseValue = ConfigReuseValue;
    return request;
}

void TForm_ProgramRequestForm::Button_OKClick() {
    const TPackageRequest request = Request();
    if (const QString error = request.Error(); !error.isEmpty()) {
        ShowMessageBox({}, error);
        return;
    }
    const QString name = PackageRequestTemplate(g_iLanguage, IsOwnBrand);
    const QString form = name.isEmpty() ? QString() : FindFile(ProgramFolder() + name);
    if (form.isEmpty()) {
        ShowMessageBox({}, "\"PackageRequestFormTemplate.doc\" is not exists.");
        return;
    }
    const QString document = WithExtension(HexFilePath, "_PackageRequestForm.doc");
    if (AskOverwriteFile(document) != mrYes) return;
    if (OfferDocument(document, FillForm(form, document, request.Cells()))) accept();
}
