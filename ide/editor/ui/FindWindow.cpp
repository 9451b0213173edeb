#include "ide/editor/ui/FindWindow.h"

#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/FormParts.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QTabWidget>

TForm_FindWindow *Form_FindWindow = nullptr;

TForm_FindWindow::TForm_FindWindow()
    : PageControl_FindWindow(new QTabWidget), Button_FindOK(new QPushButton),
      Button_FindCancel(new QPushButton), m_FindTexts(4), m_FindInProjectTexts(4) {
    CreateFindPage();
    CreateFindInProjectPage();
    PageControl_FindWindow->addTab(TabSheet_Find, {});
    PageControl_FindWindow->addTab(TabSheet_FindInProject, {});

    auto *rows = new QVBoxLayout(this);
    rows->addWidget(PageControl_FindWindow);
    rows->addLayout(ButtonRow({Button_FindOK, Button_FindCancel}));
    rows->setSizeConstraint(QLayout::SetFixedSize);

    connect(PageControl_FindWindow, &QTabWidget::currentChanged, this, &TForm_FindWindow::FocusText);
    connect(Button_FindOK, &QPushButton::clicked, this, &TForm_FindWindow::Button_FindOKClick);
    connect(Button_FindCancel, &QPushButton::clicked, this, &TForm::reject);
}

void TForm_FindWindow::CreateFindPage() {
    TabSheet_Find = new QWidget;
    Label_FindTextToFind = new QLabel;
    ComboBox_FindTextToFind = new TSearchBox;
    GroupBox_FindOptions =
        GroupOf({CheckBox_FindCaseSensitive = new QCheckBox, CheckBox_FindMatchWholeWord = new QCheckBox});
    GroupBox_FindDirection =
        GroupOf({RadioButton_FindForward = new QRadioButton, RadioButton_FindBackward = new QRadioButton});
    GroupBox_FindScope =
        GroupOf({RadioButton_FindGolbal = new QRadioButton, RadioButton_FindSelectedText = new QRadioButton});
    GroupBox_FindOrigin = GroupOf(
        {RadioButton_FindFromCursor = new QRadioButton, RadioButton_FindEntireScope = new QRadioButton});
    for (QRadioButton *chosen : {RadioButton_FindForward, RadioButton_FindGolbal, RadioButton_FindFromCursor})
        chosen->setChecked(true);

    auto *grid = new QGridLayout(TabSheet_Find);
    grid->addWidget(Label_FindTextToFind, 0, 0, 1, 2);
    grid->addWidget(ComboBox_FindTextToFind, 1, 0, 1, 2);
    grid->addWidget(GroupBox_FindOptions, 2, 0);
    grid->addWidget(GroupBox_FindDirection, 2, 1);
    grid->addWidget(GroupBox_FindScope, 3, 0);
    grid->addWidget(GroupBox_FindOrigin, 3, 1);
}

void TForm_FindWindow::CreateFindInProjectPage() {
    TabSheet_FindInProject = new QWidget;
    Label_FindInProjectTextToFind = new QLabel;
    ComboBox_FindInProjectTextToFind = new TSearchBox;
    GroupBox_FindInProjectOptions = GroupOf({CheckBox_FindInProjectCaseSensitive = new QCheckBox,
                                             CheckBox_FindInProjectMatchWholeWord = new QCheckBox});
    GroupBox_FindInProjectWhere = GroupOf({RadioButton_FindInProjectFilesInProject = new QRadioButton,
                                           RadioButton_FindInProjectOpenFiles = new QRadioButton});
    RadioButton_FindInProjectFilesInProject->setChecked(true);

    auto *grid = new QGridLayout(TabSheet_FindInProject);
    grid->addWidget(Label_FindInProjectTextToFind, 0, 0, 1, 2);
    grid->addWidget(ComboBox_FindInProjectTextToFind, 1, 0, 1, 2);
    grid->addWidget(GroupBox_FindInProjectOptions, 2, 0);
    grid->addWidget(GroupBox_FindInProjectWhere, 2, 1);
    grid->setRowStretch(3, 1);
}

void TForm_FindWindow::FormShow() {
    ShowTexts(GetLangFindDialog, {this,
                                  TabSheet_Find,
                                  Label_FindTextToFind,
                                  GroupBox_FindOptions,
                                  CheckBox_FindCaseSensitive,
                                  CheckBox_FindMatchWholeWord,
                                  GroupBox_FindDirection,
                                  RadioButton_FindForward,
                                  RadioButton_FindBackward,
                                  GroupBox_FindScope,
                                  RadioButton_FindGolbal,
                                  RadioButton_FindSelectedText,
                                  GroupBox_FindOrigin,
                                  RadioButton_FindFromCursor,
                                  RadioButton_FindEntireScope,
                                  TabSheet_FindInProject,
                                  GroupBox_FindInProjectWhere,
                                  RadioButton_FindInProjectFilesInProject,
                                  RadioButton_FindInProjectOpenFiles,
                                  Button_FindOK,
                                  Button_FindCancel});
    ShowTexts(GetLangFindDialog,
              {nullptr, nullptr, Label_FindInProjectTextToFind, GroupBox_FindInProjectOptions,
               CheckBox_FindInProjectCaseSensitive, CheckBox_FindInProjectMatchWholeWord});
    Button_FindOK->setDefault(true);
    FocusText();
}

void TForm_FindWindow::FocusText() {
    const bool inPage = PageControl_FindWindow->currentWidget() == TabSheet_Find;
    (inPage ? ComboBox_FindTextToFind : ComboBox_FindInProjectTextToFind)->Focus();
}

static void RememberText(QStringList &texts, TSearchBox &box) {
    if (texts.contains(box.currentText())) return;
    texts.prepend(box.currentText());
    texts.removeLast();
    QStringList list = texts;
    list.removeAll("");
    box.SetList(list);
}

void TForm_FindWindow::Button_FindOKClick() {
    if (PageControl_FindWindow->currentWidget() == TabSheet_Find)
        RememberText(m_FindTexts, *ComboBox_FindTextToFind);
    else
        RememberText(m_FindInProjectTexts, *ComboBox_FindInProjectTextToFind);
    accept();
}
