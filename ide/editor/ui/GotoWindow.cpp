#include "ide/editor/ui/GotoWindow.h"

#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/FormParts.h"

#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

TForm_GotoWindow *Form_GotoWindow = nullptr;

TForm_GotoWindow::TForm_GotoWindow()
    : Label_Goto(new QLabel), Edit_Goto(new QLineEdit), Button_GotoGo(new QPushButton),
      Button_GotoCancel(new QPushButton) {
    Edit_Goto->setMinimumWidth(200);
    auto *grid = new QGridLayout(this);
    grid->addWidget(Label_Goto, 0, 0);
    grid->addWidget(Edit_Goto, 0, 1);
    grid->addLayout(OkCancelRow(*this, Button_GotoGo, Button_GotoCancel), 1, 0, 1, 2);
    grid->setSizeConstraint(QLayout::SetFixedSize);
}

void TForm_GotoWindow::FormShow() {
    Edit_Goto->clear();
    ShowTexts(GetLangGotoDialog, {this, Label_Goto, Button_GotoGo, Button_GotoCancel});
    Edit_Goto->setFocus();
    Button_GotoGo->setDefault(true);
}
