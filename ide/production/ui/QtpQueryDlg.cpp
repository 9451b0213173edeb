#include "ide/production/ui/QtpQueryDlg.h"

#include "ide/chip/ChipProperty.h"
#include "ide/production/ui/OfferDocument.h"
#include "ide/production/ui/QueryHexFile.h"
#include "ide/texts/ui/FormParts.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/controls/Memo.h"
#include "platform/controls/RadioGroup.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDir>
#include <QFileInfo>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

TQtpQueryForm *QtpQueryForm = nullptr;

// The captions do not depend on the language of the IDE, just like the factory's form.
TQtpQueryForm::TQtpQueryForm()
    : ChipType(new TRadioGroup(2, {"空片 Blank chip", "程式片 Programmed chip"})),
      CustomerName(new QLineEdit), CustomerTel(new QLineEdit), CodeNo(new QLineEdit), DicePKG(new QLineEdit),
      Cmb_ChipName(new QComboBox), HexFileName(new QLineEdit), But_HexBrowser(new QPushButton("...")),
      WorkVoltage(new QLineEdit), WorkFrequ(new QLineEdit("default")), Edit_Application(new QLineEdit),
      ScrollCode(new QLineEdit), CheckSumValue(new QLineEdit),
      NeedWriteProtect(new QCheckBox("需要燒保護 Code protection")), DataTableVer(new QLineEdit),
      ApNodeVer(new QLineEdit), DiceTray(new TMemo), Memo_SysCFG(new TMemo), Memo_Other(new TMemo),
      But_OK(new QPushButton("OK")), But_Cancel(new QPushButton("Cancel")) {
    setWindowTitle("QTP Coding Request Form ");
    ChipType->setTitle("晶片類型 Chip type");
    ChipType->SetItemIndex(0);
    HexFileName->setReadOnly(true);
    HexFileName->setFocusPolicy(Qt::NoFocus);
    But_HexBrowser->setAutoDefault(false);
    NeedWriteProtect->setEnabled(false);
    Memo_SysCFG->setReadOnly(true);
    But_OK->setDefault(true);

    auto *rows = new QVBoxLayout(this);
    rows->addWidget(ChipType);
    rows->addLayout(CreateFields());
    rows->addLayout(ButtonRow({But_OK, But_Cancel}));

    for (QAbstractButton *choice : ChipType->findChildren<QAbstractButton *>())
        connect(choice, &QAbstractButton::clicked, this, &TQtpQueryForm::ChipTypeClick);
    connect(Cmb_ChipName, &QComboBox::activated, this, &TQtpQueryForm::Cmb_ChipNameChange);
    connect(But_HexBrowser, &QPushButton::clicked, this, &TQtpQueryForm::But_HexBrowserClick);
    connect(But_OK, &QPushButton::clicked, this, &TQtpQueryForm::But_OKClick);
    connect(But_Cancel, &QPushButton::clicked, this, &TQtpQueryForm::reject);
}
TQtpQueryForm::~TQtpQueryForm() = default;

QGridLayout *TQtpQueryForm::CreateFields() {
    auto *grid = new QGridLayout;
    const struct {
        const char *Left;
        QWidget *LeftField;
        const char *Right;
        QWidget *RightField;
    } rows[] = {{"寶號 Customer", CustomerName, "電話 Telephone", CustomerTel},
                {"Code no", CodeNo, "Dice/PKG", DicePKG},
                {"工作電壓 Voltage", WorkVoltage, "工作頻率 Frequency (MHz)", WorkFrequ},
                {"應用 Application", Edit_Application, "滾動碼 Rolling code", ScrollCode},
                {"資料表版別 Datasheet version", DataTableVer, "AP note 版別 version", ApNodeVer},
                {"Chip 名稱 name", Cmb_ChipName, "檢查和 Checksum", CheckSumValue}};
    int row = 0;
    for (const auto &[left, leftField, right, rightField] : rows) {
        grid->addWidget(new QLabel(left), row, 0);
        grid->addWidget(leftField, row, 1);
        grid->addWidget(new QLabel(right), row, 2);
        grid->addWidget(rightField, row++, 3, 1, 2);
    }
    grid->addWidget(new QLabel("檔名(Hex) File"), row, 0);
    grid->addWidget(HexFileName, row, 1, 1, 3);
    grid->addWidget(But_HexBrowser, row++, 4);
    grid->addWidget(NeedWriteProtect, row, 2, 1, 3);
    grid->addWidget(new QLabel("系統組態 System configuration"), row++, 0, 1, 2);
    grid->addWidget(Memo_SysCFG, row++, 0, 1, 5);
    grid->addWidget(new QLabel("Label on dice tray"), row, 0, 1, 2);
    grid->addWidget(DiceTray, row + 1, 0, 1, 2);
    grid->addWidget(new QLabel("其它 Others"), row, 2, 1, 3);
    grid->addWidget(Memo_Other, row + 1, 2, 1, 3);
    for (QPlainTextEdit *memo : {Memo_SysCFG, DiceTray, Memo_Other}) {
        memo->setTabChangesFocus(true);
        memo->setMinimumHeight(memo == Memo_SysCFG ? 130 : 60);
    }
    for (int column : {1, 3}) {
        grid->setColumnMinimumWidth(column, 170);
        grid->setColumnStretch(column, 1);
    }
    return grid;
}

void TQtpQueryForm::SetChipName(const QString &chip) {
    Cmb_ChipName->clear();
    Cmb_ChipName->addItems(ReadChipNames("TQtpQueryForm::LoadChipListFile"));
    if (!chip.isEmpty() && Cmb_ChipName->findText(chip) < 0) Cmb_ChipName->addItem(chip);
    Cmb_ChipName->setCurrentIndex(std::max(Cmb_ChipName->findText(chip), 0));
    if (!LoadChip(Cmb_ChipName->currentText())) ShowMessageBox({}, "chip ic file not exist");
}

// Reads the description of a chip. If there is none, sets m_Chip to null and returns false.
bool TQtpQueryForm::LoadChip(const QString &chip) {
    const QString description = TChipProperty::FilePath(chip);
    m_Chip = description.isEmpty() ? nullptr : std::make_unique<TConfigObject>(description);
    m_ChipName = chip;
    return m_Chip != nullptr;
}

// Each order starts as an order for blank chips.
void TQtpQueryForm::FormShow() {
    m_Folder.emplace();
    WorkFrequ->setText("Default");
    ChipType->SetItemIndex(0);
    ShowChipType();
    CustomerName->setFocus();
}

void TQtpQueryForm::ChipTypeClick() {
    if (ChipType->ItemIndex() != m_ShownChipType) ShowChipType();
}

// Shows the image of a blank chip. For a programmed chip, the fields are empty until a HEX file is chosen.
void TQtpQueryForm::ShowChipType() {
    m_ShownChipType = ChipType->ItemIndex();
    ShowImage(m_ShownChipType == 0 ? BlankImage() : TQtpImage());
}

TQtpImage TQtpQueryForm::BlankImage() const {
    if (!m_Chip) return {};
    const int config = BlankConfigValue(*m_Chip);
    const QString checkSum = BuildBlank(BuiltImage(), config, m_ChipName, config != 0);
    return checkSum.isEmpty()
               ? TQtpImage()
               : BlankQtpImage(JoinPath(BlankFolder, "QTP_Creater_empty.hex"), checkSum, *m_Chip);
}

std::optional<TQtpImage> TQtpQueryForm::ProgramImage(const QString &hexFile) const {
    const auto config = ConfigOf(hexFile, m_ChipName, *m_Chip);
    if (!config) return {};
    return QtpImageOfHexFile(hexFile, *m_Chip, *config);
}

// Copies the image of a blank chip and the document of the order ("draft") to BlankFolder. Call this only
// after the user has pressed OK, because the copies may replace the files of an earlier order. Both files are
// replaced together. Otherwise, a full disk could leave the document of one chip next to the image of
// another.
bool TQtpQueryForm::StoreBlankOrder(const QString &draft, const QString &document) const {
    if (!QDir().mkpath(BlankFolder)) {
        ShowMessageBox({}, "Fail to CreateDirectory for QTP Form\n");
        return false;
    }
    QString failed = m_Image.HexFile;
    const auto image = ReadFile(BuiltImage()), order = ReadFile(draft);
    if (image && order && RemoveDanglingLink(m_Image.HexFile) && RemoveDanglingLink(document))
        failed = WriteFilesTogether({{m_Image.HexFile, *image}, {document, *order}});
    if (!failed.isEmpty()) ShowCannotWriteMessage(failed);
    return failed.isEmpty();
}

void TQtpQueryForm::ShowImage(const TQtpImage &image) {
    m_Image = image;
    HexFileName->setText(QDir::toNativeSeparators(image.HexFile));
    CheckSumValue->setText(image.CheckSum);
    NeedWriteProtect->setChecked(image.IsProtected);
    Memo_SysCFG->setPlainText(image.SystemConfig.join('\n'));
}

void TQtpQueryForm::Cmb_ChipNameChange() {
    const QString chip = Cmb_ChipName->currentText();
    if (chip == m_ChipName) return;
    if (TChipProperty::FilePath(chip).isEmpty()) {
        ShowMessageBox({}, "Read hex file fail, chip ic file not exist");
        return Cmb_ChipName->setCurrentText(m_ChipName);
    }
    LoadChip(chip);
    if (m_ShownChipType == 0)
        ShowImage(BlankImage());
    else if (!m_Image.HexFile.isEmpty())
        ShowImage(ProgramImage(m_Image.HexFile).value_or(TQtpImage()));
}

// Lets the user choose a HEX file. If the file is for another chip, nothing changes.
void TQtpQueryForm::But_HexBrowserClick() {
    const QString path = AskForFile({.Folder = ProgramFiles, .Filters = "hex files (*.hex)"});
    if (path.isEmpty() || !m_Chip) return;
    if (!QFileInfo::exists(path)) {
        ShowMessageBox({}, "Error! file does not exist !");
        return;
    }
    if (!ConfirmOrder(path)) return;
    const auto image = ProgramImage(path);
    if (!image) return;
    m_ShownChipType = 1;
    ChipType->SetItemIndex(m_ShownChipType);
    ShowImage(*image);
}

_QtpFormData TQtpQueryForm::FormData() const {
    _QtpFormData data;
    data.CustomerName = CustomerName->text();
    data.CustomerTel = CustomerTel->text();
    data.CodeNo = CodeNo->text();
    data.DicePKG = DicePKG->text();
    data.WorkVoltage = WorkVoltage->text();
    data.WorkFrequ = WorkFrequ->text();
    data.Application = Edit_Application->text();
    data.ScrollCode = ScrollCode->text();
    data.DataTableVer = DataTableVer->text();
    data.ApNodeVer = ApNodeVer->text();
    data.ChipName = m_ChipName;
    data.DiceTray = DiceTray->toPlainText();
    data.Other = Memo_Other->toPlainText();
    data.Image = m_Image;
    data.Image.CheckSum = CheckSumValue->text();
    return data;
}

void TQtpQueryForm::But_OKClick() {
    const _QtpFormData data = FormData();
    if (const QString error = data.Error(); !error.isEmpty()) {
        ShowMessageBox({}, error);
        return;
    }
    const QString form = FindFile(ProgramFolder() + "QTP form1.docx"), document = data.DocumentPath();
    const bool isBlank = m_ShownChipType == 0;
    const QString existing = isBlank && !QFileInfo::exists(document) ? m_Image.HexFile : document;
    if (AskOverwriteFile(existing) != mrYes) return;
    const QString target = isBlank ? m_Folder->filePath("order.docx") : document;
    const bool isCreated = FillForm(form, target, data.Cells(), data.ChipName + " ");
    if (isCreated && isBlank && !StoreBlankOrder(target, document)) return;
    if (OfferDocument(document, isCreated)) accept();
}
