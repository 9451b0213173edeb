#include "pixmira/DotMatrix.h"

#include "platform/controls/RadioGroup.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QIntValidator>
#include <QLabel>
#include <QLineEdit>
#include <QRadioButton>

static const QStringList Directions{"Left to Right Decrease", "Left to Right Increase",
                                    "Top to Bottom Decrease", "Top to Bottom Increase"};

static QGroupBox *LineGroup(const QString &title, QComboBox *min, QComboBox *max, TRadioGroup *directions) {
    auto *group = new QGroupBox(title);
    auto *grid = new QGridLayout(group);
    grid->addWidget(new QLabel("Min :"), 0, 0);
    grid->addWidget(min, 0, 1);
    grid->addWidget(new QLabel("Max :"), 0, 2);
    grid->addWidget(max, 0, 3);
    grid->addWidget(directions, 1, 0, 1, 4);
    return group;
}

TFrm_DotMatrix::TFrm_DotMatrix(QWidget *parent)
    : TForm(parent), Seg_MinValue(new QComboBox), Seg_MaxValue(new QComboBox), Com_MinValue(new QComboBox),
      Com_MaxValue(new QComboBox), SegSelection(new TRadioGroup(1, Directions)),
      ComSelection(new TRadioGroup(1, Directions)), Gap_Val(new QLineEdit("1")) {
    setWindowTitle("Dot Matrix Component Properties Setting");
    Gap_Val->setValidator(new QIntValidator(1, 999, Gap_Val));
    auto *gap = new QGroupBox("Gap for COM/SEG");
    auto *gapRow = new QHBoxLayout(gap);
    gapRow->addWidget(Gap_Val);

    auto *buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    connect(buttons, &QDialogButtonBox::accepted, this, &TFrm_DotMatrix::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &TFrm_DotMatrix::reject);
    auto *grid = new QGridLayout(this);
    grid->addWidget(LineGroup(" SEG ", Seg_MinValue, Seg_MaxValue, SegSelection), 0, 0);
    grid->addWidget(LineGroup(" COM ", Com_MinValue, Com_MaxValue, ComSelection), 0, 1);
    grid->addWidget(gap, 1, 0);
    grid->addWidget(buttons, 1, 1, Qt::AlignBottom);

    SegSelection->SetItemIndex(TDotMatrix::LeftToRightDown);
    ComSelection->SetItemIndex(TDotMatrix::TopToBottomDown);
    for (QRadioButton *choice : SegSelection->findChildren<QRadioButton *>())
        connect(choice, &QRadioButton::toggled, this, &TFrm_DotMatrix::SegSelectionClick);
    SegSelectionClick();
}

void TFrm_DotMatrix::SetCounts(int com, int seg) {
    m_ComCount = com;
    m_SegCount = seg;
}

void TFrm_DotMatrix::FormShow() {
    const auto fill = [](std::initializer_list<QComboBox *> boxes, int count) {
        for (QComboBox *box : boxes) {
            box->clear();
            for (int line = 0; line < count; ++line)
                box->addItem(QString::number(line));
        }
    };
    fill({Seg_MinValue, Seg_MaxValue}, m_SegCount);
    fill({Com_MinValue, Com_MaxValue}, m_ComCount);
}

// Only enables the directions of the COM lines that fit the SEG lines. If the SEG lines run from left to
// right, the COM lines must run from top to bottom, and vice versa.
void TFrm_DotMatrix::SegSelectionClick() {
    const bool isSegAcross = SegSelection->ItemIndex() <= TDotMatrix::LeftToRightUp;
    const auto choices = ComSelection->findChildren<QRadioButton *>();
    for (int i = 0; i < choices.size(); ++i)
        choices[i]->setEnabled((i <= TDotMatrix::LeftToRightUp) != isSegAcross);
    const bool isComAcross = ComSelection->ItemIndex() <= TDotMatrix::LeftToRightUp;
    if (isComAcross == isSegAcross)
        ComSelection->SetItemIndex(isSegAcross ? TDotMatrix::TopToBottomDown : TDotMatrix::LeftToRightDown);
}

TDotMatrix TFrm_DotMatrix::GetValues() const {
    const auto lines = [](const QComboBox *min, const QComboBox *max, const TRadioGroup *direction) {
        return TDotMatrix::TLines{min->currentText().toInt(), max->currentText().toInt(),
                                  TDotMatrix::TDirection(direction->ItemIndex())};
    };
    return {lines(Seg_MinValue, Seg_MaxValue, SegSelection), lines(Com_MinValue, Com_MaxValue, ComSelection),
            std::max(Gap_Val->text().toInt(), 1)};
}

void TFrm_DotMatrix::accept() {
    const TDotMatrix values = GetValues();
    for (const auto &[name, lines] : {std::pair("SEG", values.Seg), std::pair("COM", values.Com)})
        if (lines.Max < lines.Min) {
            ShowMessageBox("Notice", QString(name) + " max value is less than min value!");
            return;
        }
    TForm::accept();
}
