#include "pixmira/AlignmentDlg.h"

#include "platform/controls/RadioGroup.h"

#include <QDialogButtonBox>
#include <QGridLayout>

TAlignmentDlg::TAlignmentDlg(QWidget *parent)
    : TForm(parent), HorizontalGroup(new TRadioGroup(1, {"No change", "Left sides", "Right sides"})),
      VerticalGroup(new TRadioGroup(1, {"No change", "Tops", "Bottoms"})) {
    setWindowTitle("Alignment");
    HorizontalGroup->setTitle(" Horizontal ");
    VerticalGroup->setTitle(" Vertical ");
    auto *buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    connect(buttons, &QDialogButtonBox::accepted, this, &TAlignmentDlg::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &TAlignmentDlg::reject);
    auto *grid = new QGridLayout(this);
    grid->addWidget(HorizontalGroup, 0, 0);
    grid->addWidget(VerticalGroup, 0, 1);
    grid->addWidget(buttons, 1, 0, 1, 2);
}

void TAlignmentDlg::FormShow() {
    HorizontalGroup->SetItemIndex(NoHorizontal);
    VerticalGroup->SetItemIndex(NoVertical);
}

THorizontalAlign TAlignmentDlg::Horizontal() const { return THorizontalAlign(HorizontalGroup->ItemIndex()); }
TVerticalAlign TAlignmentDlg::Vertical() const { return TVerticalAlign(VerticalGroup->ItemIndex()); }
