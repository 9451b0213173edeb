#include "ide/editor/ui/FindAndReplaceWindow.h"

#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/FormParts.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>

TForm_FindAndReplaceWindow *Form_FindAndReplaceWindow = nullptr;

TForm_FindAndReplaceWindow::TForm_FindAndReplaceWindow()
    : Label_FindAndReplaceTextToFind(new QLabel), Label_FindAndReplaceTextToReplace(new QLabel),
      ComboBox_FindAndReplaceTextToFind(new TSearchBox), Edit_FindAndReplaceTextToReplace(new QLineEdit),
      Button_FindAndReplaceFindNext(NewButton(FindNext)), Button_FindAndReplaceReplace(NewButton(Replace)),
      Button_FindAndReplaceReplaceAll(NewButton(ReplaceAll)), Button_FindAndReplaceCancel(new QPushButton) {
    GroupBox_FindAndReplaceOptions = GroupOf({CheckBox_FindAndReplaceCaseSensitive = new QCheckBox,
                                              CheckBox_FindAndReplaceWholeWord = new QCheckBox,
                                              CheckBox_FindAndReplacePromptOnReplace = new QCheckBox});
    GroupBox_FindAndReplaceDirection = GroupOf({RadioButton_FindAndReplaceForward = new QRadioButton,
                                                RadioButton_FindAndReplaceBackward = new QRadioButton});
    GroupBox_FindAndReplaceScope = GroupOf({RadioButton_FindAndReplaceGolbal = new QRadioButton,
                                            RadioButton_FindAndReplaceSelectedText = new QRadioButton});
    GroupBox_FindAndReplaceOrigin = GroupOf({RadioButton_FindAndReplaceFromCursor = new QRadioButton,
                                             RadioButton_FindAndReplaceEntireScope = new QRadioButton});
    for (QRadioButton *chosen : {RadioButton_FindAndReplaceForward, RadioButton_FindAndReplaceGolbal,
                                 RadioButton_FindAndReplaceFromCursor})
        chosen->setChecked(true);

    auto *texts = new QGridLayout;
    texts->addWidget(Label_FindAndReplaceTextToFind, 0, 0);
    texts->addWidget(ComboBox_FindAndReplaceTextToFind, 0, 1);
    texts->addWidget(Label_FindAndReplaceTextToReplace, 1, 0);
    texts->addWidget(Edit_FindAndReplaceTextToReplace, 1, 1);
    texts->setColumnStretch(1, 1);

    auto *grid = new QGridLayout(this);
    grid->addLayout(texts, 0, 0, 1, 2);
    grid->addWidget(GroupBox_FindAndReplaceOptions, 1, 0);
    grid->addWidget(GroupBox_FindAndReplaceDirection, 1, 1);
    grid->addWidget(GroupBox_FindAndReplaceScope, 2, 0);
    grid->addWidget(GroupBox_FindAndReplaceOrigin, 2, 1);
    grid->addLayout(ButtonRow({Button_FindAndReplaceFindNext, Button_FindAndReplaceReplace,
                               Button_FindAndReplaceReplaceAll, Button_FindAndReplaceCancel}),
                    3, 0, 1, 2);
    grid->setSizeConstraint(QLayout::SetFixedSize);
    connect(Button_FindAndReplaceCancel, &QPushButton::clicked, this, &TForm::reject);
    // The window opens again after each hit. If the user has moved it away from the text, it must stay there.
    m_bKeepsPosition = true;
}

QPushButton *TForm_FindAndReplaceWindow::NewButton(int result) {
    auto *button = new QPushButton;
    connect(button, &QPushButton::clicked, this, [this, result] {
        RememberText();
        done(result);
    });
    return button;
}

void TForm_FindAndReplaceWindow::FormShow() {
    ShowTexts(GetLangFindReplaceDialog, {this,
                                         Label_FindAndReplaceTextToFind,
                                         Label_FindAndReplaceTextToReplace,
                                         GroupBox_FindAndReplaceOptions,
                                         CheckBox_FindAndReplaceCaseSensitive,
                                         CheckBox_FindAndReplaceWholeWord,
                                         CheckBox_FindAndReplacePromptOnReplace,
                                         GroupBox_FindAndReplaceDirection,
                                         RadioButton_FindAndReplaceForward,
                                         RadioButton_FindAndReplaceBackward,
                                         GroupBox_FindAndReplaceScope,
                                         RadioButton_FindAndReplaceGolbal,
                                         RadioButton_FindAndReplaceSelectedText,
                                         GroupBox_FindAndReplaceOrigin,
                                         RadioButton_FindAndReplaceFromCursor,
                                         RadioButton_FindAndReplaceEntireScope,
                                         Button_FindAndReplaceFindNext,
                                         Button_FindAndReplaceReplace,
                                         Button_FindAndReplaceReplaceAll,
                                         Button_FindAndReplaceCancel});
    Button_FindAndReplaceFindNext->setDefault(true);
    ComboBox_FindAndReplaceTextToFind->Focus();
}

void TForm_FindAndReplaceWindow::RememberText() {
    const QString text = ComboBox_FindAndReplaceTextToFind->currentText();
    QStringList texts = ComboBox_FindAndReplaceTextToFind->List(); // oldest first
    if (text.isEmpty() || texts.contains(text, Qt::CaseInsensitive)) return;
    if (texts.size() == 20) texts.removeFirst();
    ComboBox_FindAndReplaceTextToFind->SetList(texts << text);
}
