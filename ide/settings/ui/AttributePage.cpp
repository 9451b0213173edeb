#include "ide/settings/ui/AttributePage.h"

#include "ide/texts/ui/FormParts.h"
#include "platform/Dialogs.h"
#include "platform/controls/SynEdit.h"

#include <QCheckBox>
#include <QColorDialog>
#include <QGridLayout>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>

TAttributePage::TAttributePage(TSynCustomHighlighter &highlighter, const QString &sample)
    : ListBox_Attribution(new QListWidget), Label_ForeGround(new QLabel), Label_BackGround(new QLabel),
      ForColor(new QFrame), BackColor(new QFrame), Button_ForeGroundColor(new QPushButton),
      Button_BackGroundColor(new QPushButton), CheckBox_Bold(new QCheckBox), CheckBox_Italic(new QCheckBox),
      CheckBox_Underline(new QCheckBox), CheckBox_StrikeOut(new QCheckBox), SynEdit_Attribution(new TSynEdit),
      m_Highlighter(highlighter) {
    // Two attributes have different names in this list and in the colour files.
    for (const TSynHighlighterAttributes *attribute : highlighter.Attributes()) {
        auto *item = new QListWidgetItem(attribute->Name(), ListBox_Attribution);
        item->setData(Qt::UserRole, int(attribute->Number()));
        if (item->text() == "Asm") item->setText("ASM");
        if (item->text() == "Comments") item->setText("Comment");
    }
    ListBox_Attribution->sortItems();
    ListBox_Attribution->setMinimumHeight(
        ListBox_Attribution->count() * ListBox_Attribution->sizeHintForRow(0) + 4);
    SynEdit_Attribution->SetHighlighter(&highlighter);
    SynEdit_Attribution->SetText(sample);
    SynEdit_Attribution->setReadOnly(true);
    SynEdit_Attribution->SetLineNumbers(false);

    auto *grid = new QGridLayout(this);
    grid->addWidget(ListBox_Attribution, 0, 0, 5, 1);
    int row = 0;
    for (const auto &[label, color, button] :
         {std::tuple(Label_ForeGround, ForColor, Button_ForeGroundColor),
          std::tuple(Label_BackGround, BackColor, Button_BackGroundColor)}) {
        color->setFrameStyle(QFrame::StyledPanel | QFrame::Sunken);
        color->setAutoFillBackground(true);
        color->setMinimumWidth(60);
        grid->addWidget(label, row, 1);
        grid->addWidget(color, row, 2);
        grid->addWidget(button, row++, 3);
        label->setBuddy(button); // both buttons have the same text, so only the label distinguishes them
    }
    grid->addWidget(CheckBox_Bold, 2, 1);
    grid->addWidget(CheckBox_Italic, 2, 2, 1, 2);
    grid->addWidget(CheckBox_Underline, 3, 1);
    grid->addWidget(CheckBox_StrikeOut, 3, 2, 1, 2);
    grid->addWidget(SynEdit_Attribution, 5, 0, 1, 4);
    grid->setRowStretch(5, 1);
    grid->setColumnStretch(0, 1);

    connect(ListBox_Attribution, &QListWidget::currentItemChanged, this, &TAttributePage::ShowAttribute);
    connect(Button_ForeGroundColor, &QPushButton::clicked, this, [this] { ChooseColor(false); });
    connect(Button_BackGroundColor, &QPushButton::clicked, this, [this] { ChooseColor(true); });
    for (QCheckBox *box : {CheckBox_Bold, CheckBox_Italic, CheckBox_Underline, CheckBox_StrikeOut})
        connect(box, &QCheckBox::clicked, this, &TAttributePage::StyleClicked);
    ShowAttribute();
}

void TAttributePage::ShowLanguage(int firstEntry) {
    for (QWidget *control : QList<QWidget *>{ListBox_Attribution, SynEdit_Attribution})
        control->setAccessibleName(GetLangOptionsDialog(g_iLanguage, firstEntry - 1)); // the page's title
    QList<QWidget *> controls(firstEntry, nullptr);
    ShowTexts(GetLangOptionsDialog, controls << Label_ForeGround << Label_BackGround << Button_ForeGroundColor
                                             << Button_BackGroundColor << CheckBox_Bold << CheckBox_Italic
                                             << CheckBox_Underline << CheckBox_StrikeOut);
}

TSynHighlighterAttributes *TAttributePage::Selected() const {
    const QListWidgetItem *item = ListBox_Attribution->currentItem();
    return item ? m_Highlighter.Attributes()[item->data(Qt::UserRole).toInt() - 1] : nullptr;
}

// Returns the text colour or the background colour that editors use for the attribute. If the attribute does
// not define this colour, returns the default colour of the editor.
static QColor ColorOf(const TSynHighlighterAttributes &attribute, bool isBackground) {
    const TColor color = isBackground ? attribute.Background() : attribute.Foreground();
    if (color == clNone) return ToQColor(isBackground ? clWindow : clWindowText);
    return isBackground ? ShownBackground(ToQColor(color)) : ShownText(ToQColor(color));
}

static void ShowColor(QFrame &swatch, const QColor &color) {
    QPalette palette = swatch.palette();
    palette.setColor(QPalette::Window, color);
    swatch.setPalette(palette);
}

void TAttributePage::ShowAttribute() {
    const TSynHighlighterAttributes *attribute = Selected();
    for (QWidget *control : QList<QWidget *>{Button_ForeGroundColor, Button_BackGroundColor, CheckBox_Bold,
                                             CheckBox_Italic, CheckBox_Underline, CheckBox_StrikeOut})
        control->setEnabled(attribute);
    ShowColor(*ForColor, attribute ? ColorOf(*attribute, false) : ToQColor(clBtnFace));
    ShowColor(*BackColor, attribute ? ColorOf(*attribute, true) : ToQColor(clBtnFace));
    const TFontStyles style = attribute ? attribute->Style() : TFontStyles();
    CheckBox_Bold->setChecked(style & fsBold);
    CheckBox_Italic->setChecked(style & fsItalic);
    CheckBox_Underline->setChecked(style & fsUnderline);
    CheckBox_StrikeOut->setChecked(style & fsStrikeOut);
}

void TAttributePage::ChooseColor(bool isBackground) {
    TSynHighlighterAttributes &attribute = *Selected();
    const QColor shown = ColorOf(attribute, isBackground);
    QColorDialog dialog(shown, this);
    if (TDialogs::Current().RunForm(dialog, [&] { return dialog.exec() ? mrOk : mrCancel; }) != mrOk ||
        dialog.currentColor() == shown)
        return;
    const TColor chosen = ToTColor(dialog.currentColor());
    if (isBackground)
        attribute.SetBackground(chosen);
    else
        attribute.SetForeground(chosen);
    ShowAttribute();
    emit Changed();
}

void TAttributePage::StyleClicked() {
    TFontStyles style;
    style.setFlag(fsBold, CheckBox_Bold->isChecked());
    style.setFlag(fsItalic, CheckBox_Italic->isChecked());
    style.setFlag(fsUnderline, CheckBox_Underline->isChecked());
    style.setFlag(fsStrikeOut, CheckBox_StrikeOut->isChecked());
    Selected()->SetStyle(style);
    emit Changed();
}
