#include "ide/texts/ui/YesNoWindow.h"

#include "ide/texts/Multilanguage.h"

#include <QCheckBox>

TForm_YesNoWindow *Form_YesNoWindow = nullptr;

TForm_YesNoWindow::TForm_YesNoWindow()
    : TMessageForm(Question), Button_YesNoWindowYes(AddAnswer(txYes, mrYes)),
      Button_YesNoWindowNo(AddAnswer(txNo, mrNo)),
      ck_Skip(new QCheckBox("Don't show this message in one month !")) {
    AddBelowMessage(ck_Skip);
    ShowSkipCheckBox(false);
}

void TForm_YesNoWindow::ShowSkipCheckBox(bool show) { ck_Skip->setVisible(show); }
bool TForm_YesNoWindow::IsSkipChecked() const { return !ck_Skip->isHidden() && ck_Skip->isChecked(); }
