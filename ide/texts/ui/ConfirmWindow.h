#pragma once

#include "ide/texts/ui/MessageForm.h"

// Asks about one of many: mrYes, mrNo, mrAll, or mrCancel to stop.
class TForm_ConfirmWindow : public TMessageForm {
    Q_OBJECT
public:
    TForm_ConfirmWindow();

    QPushButton *Button_ConfirmWindowYes, *Button_ConfirmWindowNo, *Button_ConfirmWindowCancel,
        *Button_ConfirmWindowAll;
};
extern TForm_ConfirmWindow *Form_ConfirmWindow;
