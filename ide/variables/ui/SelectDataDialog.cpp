#include "ide/variables/ui/SelectDataDialog.h"

#include "ide/texts/ui/FormParts.h"
#include "platform/controls/VirtualStringTree.h"

#include <QCheckBox>
#include <QPushButton>
#include <QVBoxLayout>

TForm_SelectDataDialog *Form_SelectDataDialog = nullptr;

TForm_SelectDataDialog::TForm_SelectDataDialog()
    : VirtualStringTreeSelect(new TVirtualStringTree),
      CheckBoxSelectAll(new QCheckBox("Check to Select All/Uncheck to Clear All")),
      ButtonSelectOK(new QPushButton("OK")), ButtonStctctCancel(new QPushButton("Cancel")) {
    setWindowTitle("Select Data dialog");
    VirtualStringTreeSelect->setAccessibleName("Data");
    auto *rows = new QVBoxLayout(this);
    rows->addWidget(VirtualStringTreeSelect);
    rows->addWidget(CheckBoxSelectAll);
    rows->addLayout(OkCancelRow(*this, ButtonSelectOK, ButtonStctctCancel));
    resize(457, 583);

    TNodeTree &nodes = VirtualStringTreeSelect->Nodes;
    using TData = DBG_EQUWATCH_TREEDATA;
    nodes.SetColumns<TData>(
        {{"Var Name", &TData::Name}, {"Address", &TData::Address}, {"Hex Value", &TData::HexValue}});
    VirtualStringTreeSelect->SetGridLines(true);
    connect(VirtualStringTreeSelect, &TVirtualStringTree::CellClicked, this,
            [&nodes](TVirtualNode *node, int column) {
                if (column == 0) return; // contains the check box, which reacts to clicks itself
                node->Checked = !*node->Checked;
                nodes.Invalidate();
            });
    connect(CheckBoxSelectAll, &QCheckBox::clicked, this, &TForm_SelectDataDialog::CheckBoxSelectAllClick);
}

void TForm_SelectDataDialog::SetRows(const QList<DBG_EQUWATCH_TREEDATA> &rows) {
    VirtualStringTreeSelect->Nodes.Clear();
    for (const auto &row : rows)
        VirtualStringTreeSelect->Nodes.Add(nullptr, row)->Checked = false;
}

QStringList TForm_SelectDataDialog::CheckedNames() const {
    QStringList names;
    for (TVirtualNode *node = VirtualStringTreeSelect->Nodes.First(); node; node = node->Next())
        if (*node->Checked) names << node->Data<DBG_EQUWATCH_TREEDATA>().Name;
    return names;
}

void TForm_SelectDataDialog::FormShow() { ButtonSelectOK->setDefault(true); }

void TForm_SelectDataDialog::CheckBoxSelectAllClick() {
    for (TVirtualNode *node = VirtualStringTreeSelect->Nodes.First(); node; node = node->Next())
        node->Checked = CheckBoxSelectAll->isChecked();
    VirtualStringTreeSelect->Nodes.Invalidate();
}
