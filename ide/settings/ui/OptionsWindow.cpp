#include "ide/settings/ui/OptionsWindow.h"

#include "ide/settings/ui/AttributePage.h"
#include "ide/settings/ui/HighlighterColors.h"
#include "ide/settings/ui/KeyAssignmentsPage.h"
#include "ide/shell/IdeSettings.h"
#include "ide/texts/ui/FormParts.h"
#include "ide/texts/ui/MessageWindow.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"
#include "platform/controls/Fonts.h"
#include "platform/controls/PageControl.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFontDatabase>
#include <QFormLayout>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QSpinBox>
#include <QTabWidget>

TForm_OptionsWindow *Form_OptionsWindow = nullptr;

static const char AssemblerSample[] = R"(.autoimport on	; 
.export _main	; refer to program start 
                ; insert interrupt code here if need
                ; goto _INTVECT
                ; call "_main" by Program Start library
                ; "org $1" can fixed _main  
_main:

      movlw 0x00
main1:
      movwf 0x20
      movwf 0x21
      movwf 0x22
      movwf 0x23
      movwf 0x24
      movwf 0x25
      movwf 0x26
      movwf 0x27
      movwf 0x28
      movwf 0x29
      movwf 0x2A
      movwf 0x2B
      movwf 0x2C
      movwf 0x2D
      movwf 0x2F
      call  main2
      movlw 0x11
      call  main3
      movlw 0x22
      goto main1
      )";

static const char CSample[] = R"(#include <stdio.h>

/* This is a sample file for Color setting */
// you can see the result in this edit when you setting a feature

int i, j;

void main()
{
  float f = 3.12;
  printf("This is a sample file for Color setting.\n");
  for(i = 0; i < 10; i++)
  {
     j++;
  }
#asm
  nop
  nop
  nop
#endasm

})";

static const int DefaultTabStop = 8;

// The input field for the tab width. Replaces invalid input with the default width.
class TTabStopBox : public QSpinBox {
public:
    TTabStopBox() { setRange(1, 99); }
    void fixup(QString &text) const override { text = QString::number(DefaultTabStop); }
};

TForm_OptionsWindow::TForm_OptionsWindow()
    : PageControl_OptionsWindow(new QTabWidget), Button_Default(new QPushButton), Button_OK(new QPushButton),
      Button_Cancel(new QPushButton) {
    if (const auto words = ReadLines(FindFile(ProgramFolder() + "KeyWords/CorvoKeyWords.kws"), g_iLanguage))
        SynGeneralSyn_EditorKeywordForASM.SetKeyWords(*words);
    SetStandardColors(SynGeneralSyn_EditorKeywordForASM);
    SetStandardColors(SynCppSyn_EditorKeywordForC);
    CreateEditorPage();
    CreateDebugPage();
    TabSheet_EditorKeywordASM = new TAttributePage(SynGeneralSyn_EditorKeywordForASM, AssemblerSample);
    TabSheet_EditorKeywordC = new TAttributePage(SynCppSyn_EditorKeywordForC, CSample);
    TabSheet_KeyAssignments = new TKeyAssignmentsPage;
    for (QWidget *page :
         QList<QWidget *>{TabSheet_EditorOptions, TabSheet_DebugOptions, TabSheet_EditorKeywordASM,
                          TabSheet_EditorKeywordC, TabSheet_KeyAssignments})
        PageControl_OptionsWindow->addTab(page, QString());

    auto *buttons = new QHBoxLayout;
    buttons->addWidget(Button_Default);
    buttons->addLayout(ButtonRow({Button_OK, Button_Cancel}), 1);
    auto *rows = new QVBoxLayout(this);
    rows->addWidget(PageControl_OptionsWindow);
    rows->addLayout(buttons);
    resize(740, 560);
    // The Enter key should mean OK even after the user has pressed another button.
    for (QPushButton *button : findChildren<QPushButton *>())
        button->setAutoDefault(button == Button_OK || button == Button_Cancel);

    connect(PageControl_OptionsWindow, &QTabWidget::currentChanged, this, [this](int page) {
        // The page only receives key presses if one of its controls has the keyboard focus.
        if (PageControl_OptionsWindow->widget(page) == TabSheet_KeyAssignments)
            TabSheet_KeyAssignments->ComboBox_Menu->setFocus();
    });
    connect(Button_OK, &QPushButton::clicked, this, &TForm_OptionsWindow::Button_OKClick);
    connect(Button_Cancel, &QPushButton::clicked, this, &TForm_OptionsWindow::reject);
    connect(Button_Default, &QPushButton::clicked, this, &TForm_OptionsWindow::Button_DefaultClick);
    for (TAttributePage *page : {TabSheet_EditorKeywordASM, TabSheet_EditorKeywordC})
        connect(page, &TAttributePage::Changed, this, [this] { emit UserStyleChanged(true); });
}

void TForm_OptionsWindow::CreateEditorPage() {
    TabSheet_EditorOptions = new QWidget;
    GroupBox_FontOptions = new QGroupBox;
    Label_TabStops = new QLabel;
    Edit_TabStop = new TTabStopBox;
    Label_EditorFont = new QLabel;
    ComboBox_EditorFont = new QComboBox;
    Label_FontSize = new QLabel;
    ComboBox_FontSize = new QComboBox;
    GroupBox_OtherOptions = new QGroupBox;
    CheckBox_AutoOpenProject = new QCheckBox;
    CheckBox_CodeCompletion = new QCheckBox;

    auto *fonts = new QFormLayout(GroupBox_FontOptions);
    fonts->addRow(Label_TabStops, Edit_TabStop);
    fonts->addRow(Label_EditorFont, ComboBox_EditorFont);
    fonts->addRow(Label_FontSize, ComboBox_FontSize);
    auto *others = new QVBoxLayout(GroupBox_OtherOptions);
    others->addWidget(CheckBox_AutoOpenProject);
    others->addWidget(CheckBox_CodeCompletion);
    auto *rows = new QVBoxLayout(TabSheet_EditorOptions);
    rows->addWidget(GroupBox_FontOptions);
    rows->addWidget(GroupBox_OtherOptions);
    rows->addStretch();
    connect(ComboBox_EditorFont, &QComboBox::activated, this,
            [this] { FillFontSizes(ComboBox_FontSize->currentText().toInt()); });
}

void TForm_OptionsWindow::CreateDebugPage() {
    TabSheet_DebugOptions = new QWidget;
    Label_DebugOptionsTimer = new QLabel;
    Edit_DebugOptionsTimer = new QLineEdit;
    Edit_DebugOptionsTimer->setMaximumWidth(120);
    auto *rows = new QFormLayout(TabSheet_DebugOptions);
    rows->addRow(Label_DebugOptionsTimer, Edit_DebugOptionsTimer);
}

void TForm_OptionsWindow::FormShow() {
    SetLanguage();
    Edit_TabStop->setValue(g_iEditorTabStop);
    FillEditorFonts();
    FillFontSizes(g_iEditorFontSize);
    Edit_DebugOptionsTimer->setText(QString::number(g_iDebugTimerInterval));
    for (TAttributePage *page : {TabSheet_EditorKeywordASM, TabSheet_EditorKeywordC})
        page->ShowAttribute();
    PageControl_OptionsWindow->setCurrentWidget(TabSheet_EditorOptions);
    Button_OK->setDefault(true);
    Button_OK->setFocus();
}

void TForm_OptionsWindow::SetLanguage() {
    ShowTexts(GetLangOptionsDialog,
              {this, TabSheet_EditorOptions, GroupBox_FontOptions, Label_TabStops, Label_EditorFont,
               Label_FontSize, TabSheet_DebugOptions, Label_DebugOptionsTimer, Button_OK, Button_Cancel,
               Button_Default, GroupBox_OtherOptions, CheckBox_AutoOpenProject, CheckBox_CodeCompletion,
               TabSheet_EditorKeywordASM});
    TabSheet_EditorKeywordASM->ShowLanguage(15);
    const int c = PageControl_OptionsWindow->indexOf(TabSheet_EditorKeywordC),
              keys = PageControl_OptionsWindow->indexOf(TabSheet_KeyAssignments);
    PageControl_OptionsWindow->setTabText(c, GetLangOptionsDialog(g_iLanguage, 23));
    TabSheet_EditorKeywordC->ShowLanguage(24);
    PageControl_OptionsWindow->setTabText(keys, GetLangOptionsDialog(g_iLanguage, 32));
    TabSheet_KeyAssignments->ShowLanguage();
}

// Selects the font even if it is not installed on this machine. Otherwise, OK would change the editor's font
// without asking the user.
static void ChooseFont(QComboBox &fonts, const QString &name) {
    if (fonts.findText(name) < 0) fonts.addItem(name);
    fonts.model()->sort(0);
    fonts.setCurrentText(name);
}

void TForm_OptionsWindow::FillEditorFonts() {
    ComboBox_EditorFont->clear();
    ComboBox_EditorFont->addItems(MonospaceFonts());
    ChooseFont(*ComboBox_EditorFont, g_asEditorFontName);
}

void TForm_OptionsWindow::FillFontSizes(int wanted) {
    const QString font = ComboBox_EditorFont->currentText();
    QList<int> sizes;
    if (QFontDatabase::hasFamily(font) && !QFontDatabase::isSmoothlyScalable(font))
        sizes = QFontDatabase::pointSizes(font);
    else
        for (int size = 7; size <= 30; ++size)
            sizes << size;
    if (!sizes.contains(wanted)) sizes << wanted;
    std::ranges::sort(sizes);
    ComboBox_FontSize->clear();
    for (const int size : sizes)
        ComboBox_FontSize->addItem(QString::number(size));
    ComboBox_FontSize->setCurrentText(QString::number(wanted));
}

void TForm_OptionsWindow::Button_OKClick() {
    const QString text = Edit_DebugOptionsTimer->text();
    const int interval = IsDecimalString(text) ? ReadNumber(text).value_or(0) : 0;
    if (interval < 1 || interval > 99999) { // the settings file only accepts this range
        Form_MessageWindow->ShowModalMessage(g_iLanguage, GetLangMessage(g_iLanguage, txNotice),
                                             TForm_MessageWindow::Plain, "Require Number!");
        Edit_DebugOptionsTimer->setText(QString::number(g_iDebugTimerInterval));
        PageControl_OptionsWindow->setCurrentWidget(TabSheet_DebugOptions);
        Edit_DebugOptionsTimer->setFocus();
        return;
    }
    g_iDebugTimerInterval = interval;
    g_asEditorFontName = ComboBox_EditorFont->currentText();
    g_iEditorFontSize = ComboBox_FontSize->currentText().toInt();
    g_iEditorTabStop = Edit_TabStop->value();
    TabSheet_KeyAssignments->ApplyKeyAssignments();
    accept();
}

void TForm_OptionsWindow::Button_DefaultClick() {
    Edit_TabStop->setValue(DefaultTabStop);
    ChooseFont(*ComboBox_EditorFont, "Courier");
    FillFontSizes(10);
    Edit_DebugOptionsTimer->setText(QString::number(g_iDebugTimerInterval));
    SetFactoryColors(SynGeneralSyn_EditorKeywordForASM);
    SetFactoryColors(SynCppSyn_EditorKeywordForC);
    for (TAttributePage *page : {TabSheet_EditorKeywordASM, TabSheet_EditorKeywordC})
        page->ShowAttribute();
    emit UserStyleChanged(false);
    CheckBox_AutoOpenProject->setChecked(false);
    CheckBox_CodeCompletion->setChecked(false);
    TabSheet_KeyAssignments->SetDefaultKeyAssignments();
}

void TForm_OptionsWindow::ShowCPage(bool show) {
    SetPageVisible(*PageControl_OptionsWindow, TabSheet_EditorKeywordC, show);
}

bool TForm_OptionsWindow::FormShortCut(const QKeyEvent &key) {
    const bool isForKeys = TabSheet_KeyAssignments->isAncestorOf(focusWidget());
    return (isForKeys && TabSheet_KeyAssignments->HandleKey(key)) || TForm::FormShortCut(key);
}

// ---- the colour files

static QString AssemblerColors() { return SettingsPath("editorASM.ini"); }
static QString CColors() { return SettingsPath("editorC.ini"); }

void TForm_OptionsWindow::GetUserDefineColorFont() {
    LoadColors(SynGeneralSyn_EditorKeywordForASM, AssemblerColors());
    LoadColors(SynCppSyn_EditorKeywordForC, CColors());
}

QStringList TForm_OptionsWindow::SetUserDefineColorFont() const {
    QStringList notWritten;
    if (!SaveColors(SynGeneralSyn_EditorKeywordForASM, AssemblerColors())) notWritten << AssemblerColors();
    if (!SaveColors(SynCppSyn_EditorKeywordForC, CColors())) notWritten << CColors();
    return notWritten;
}
