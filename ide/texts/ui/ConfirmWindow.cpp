#include "ide/texts/ui/ConfirmWindow.h"

#include "ide/texts/Multilanguage.h"

TForm_ConfirmWindow *Form_ConfirmWindow = nullptr;

TForm_ConfirmWindow::TForm_ConfirmWindow()
    : TMessageForm(Question), Button_ConfirmWindowYes(AddAnswer(txYes, mrYes)),
      Button_ConfirmWindowNo(AddAnswer(txNo, mrNo)),
      Button_ConfirmWindowCancel(AddAnswer(txCancel, mrCancel)),
      Button_ConfirmWindowAll(AddAnswer(txAll, mrAll)) {}
