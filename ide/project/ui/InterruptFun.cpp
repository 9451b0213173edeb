#include "ide/project/ui/InterruptFun.h"

#include "ide/chip/ChipProperty.h"
#include "ide/chip/EncipheredXml.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/FormParts.h"
#include "platform/Numbers.h"

#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QTreeWidget>

#include <algorithm>

TFrm_InterruptFun *Frm_InterruptFun = nullptr;

static QString Text(int index) { return GetLangInterruptDialog(g_iLanguage, index); }

TFrm_InterruptFun::TFrm_InterruptFun()
    : TreeView_IRC(new QTreeWidget), Edit_AutoSave(new QLabel), IRC_Memo(new QLabel), Label2(new QLabel),
      Edit_IRC_Name(new QLineEdit), Cmb_SaveRestore(new QComboBox), Memo_SaveData(new QLabel),
      But_OK(new QPushButton), But_Cancel(new QPushButton) {
    GroupBox2 = GroupOf({IRC_Memo, Label2, Edit_IRC_Name});
    GroupBox1 = GroupOf({Cmb_SaveRestore, Memo_SaveData});
    TreeView_IRC->setHeaderHidden(true);
    TreeView_IRC->setMinimumWidth(210);
    Edit_AutoSave->setStyleSheet("background: #d8f0d8; color: navy; font-weight: bold; padding: 4px");
    Cmb_SaveRestore->addItems({"ISR_SaveData", "ISR_SaveData_5"});

    auto *grid = new QGridLayout(this);
    grid->addWidget(TreeView_IRC, 0, 0, 3, 1);
    grid->addWidget(Edit_AutoSave, 0, 1);
    grid->addWidget(GroupBox2, 1, 1);
    grid->addWidget(GroupBox1, 2, 1);
    grid->addLayout(ButtonRow({But_OK, But_Cancel}), 3, 0, 1, 2);
    grid->setColumnStretch(1, 1);
    resize(640, 420);

    connect(TreeView_IRC, &QTreeWidget::currentItemChanged, this, &TFrm_InterruptFun::ShowItemDetails);
    connect(TreeView_IRC, &QTreeWidget::itemClicked, this, [this](QTreeWidgetItem *item) {
        TreeView_IRC->setCurrentItem(item); // a click on the check box does not select the item
        ShowItemDetails();
    });
    connect(Edit_IRC_Name, &QLineEdit::textEdited, this,
            [this](const QString &name) { CurrentItem()->FunctionName = name; });
    connect(Cmb_SaveRestore, &QComboBox::activated, this, [this](int pair) {
        CurrentItem()->SaveRestore = pair;
        ShowSaveRestore();
    });
    connect(But_OK, &QPushButton::clicked, this, &TFrm_InterruptFun::But_OKClick);
    connect(But_Cancel, &QPushButton::clicked, this, &TFrm_InterruptFun::reject);
}

void TFrm_InterruptFun::SetChipName(const QString &chip) {
    if (chip == m_asChipName && !m_Table.Items.empty()) return;
    m_asChipName = chip;
    LoadIcFile(TChipProperty::FilePath(chip));
}

void TFrm_InterruptFun::ResetSelection() {
    m_asChipName.clear();
    m_Table = {};
}

void TFrm_InterruptFun::LoadIcFile(const QString &path) {
    m_Table = {};
    if (path.isEmpty()) return;
    const auto chip = ReadEncipheredXml(path);
    if (!chip || !m_Table.Read(*chip)) ShowMessageBox({}, "catch in TFrm_InterruptFun::LoadIcFile");
}

std::vector<TIRCItem> TFrm_InterruptFun::SelectedItems(const QString &chip) const {
    std::vector<TIRCItem> selected;
    if (chip == m_asChipName)
        std::ranges::copy_if(m_Table.Items, std::back_inserter(selected), &TIRCItem::Selected);
    return selected;
}

void TFrm_InterruptFun::FormShow() {
    ShowTexts(GetLangInterruptDialog, {this, Label2, GroupBox1, But_OK, But_Cancel});
    GroupBox2->setTitle(Text(0));
    TreeView_IRC->setAccessibleName(Text(0));
    Edit_AutoSave->setText(m_Table.AutoSaveFlag.isEmpty() ? Text(6) : Text(7) + m_Table.AutoSaveFlag);
    ShowInterruptTree();
    TreeView_IRC->setFocus();
    But_OK->setDefault(true);
}

// The check box of the root node selects or deselects all interrupts.
void TFrm_InterruptFun::ShowInterruptTree() {
    TreeView_IRC->clear();
    auto *root = new QTreeWidgetItem(TreeView_IRC, {m_asChipName + Text(5)});
    root->setFlags(root->flags() | Qt::ItemIsAutoTristate);
    for (const TIRCItem &item : m_Table.Items)
        (new QTreeWidgetItem(root, {item.Source}))
            ->setCheckState(0, item.Selected ? Qt::Checked : Qt::Unchecked);
    TreeView_IRC->expandAll();
    TreeView_IRC->setCurrentItem(root->childCount() ? root->child(0) : root);
}

// Returns the interrupt whose details are shown. If the root node is current, this is the first interrupt.
// Returns null if the chip has no interrupts.
TIRCItem *TFrm_InterruptFun::CurrentItem() {
    const QTreeWidgetItem *node = TreeView_IRC->currentItem();
    if (!node || m_Table.Items.empty()) return nullptr;
    return &m_Table.Items[node->parent() ? TreeView_IRC->currentIndex().row() : 0];
}

void TFrm_InterruptFun::ShowItemDetails() {
    const TIRCItem *item = CurrentItem();
    GroupBox1->setEnabled(item);
    GroupBox2->setEnabled(item);
    QString details, functionName;
    if (item) {
        details = QString("[ %1 ]\n%2\n%3%4 (0x%5)\n%6%7")
                      .arg(item->Source, item->Description, Text(8))
                      .arg(item->Address)
                      .arg(HexText(item->Address, 2), Text(9))
                      .arg(item->Priority);
        functionName = item->FunctionName.isEmpty() ? DefaultFunctionName(*item) : item->FunctionName;
    }
    IRC_Memo->setText(details);
    Edit_IRC_Name->setText(functionName);
    Cmb_SaveRestore->setCurrentIndex(item ? item->SaveRestore : 0);
    ShowSaveRestore();
}

void TFrm_InterruptFun::ShowSaveRestore() {
    Memo_SaveData->setText(Text(Cmb_SaveRestore->currentIndex() == 0 ? 10 : 11));
}

void TFrm_InterruptFun::But_OKClick() {
    const QTreeWidgetItem *root = TreeView_IRC->topLevelItem(0);
    if (root->checkState(0) == Qt::Unchecked) {
        ShowMessageBox(Text(12), Text(13));
        return;
    }
    for (int i = 0; i < root->childCount(); ++i)
        m_Table.Items[i].Selected = root->child(i)->checkState(0) == Qt::Checked;
    accept();
}

void TFrm_InterruptFun::reject() {
    ResetSelection();
    TForm::reject();
}
