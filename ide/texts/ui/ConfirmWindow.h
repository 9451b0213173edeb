#pragma once

#include "ide/texts/ui/MessageForm.h"

// Asks a question about one of several items, such as the next text to replace. ShowModal() returns mrYes,
// mrNo, mrAll (Yes for all remaining items), or mrCancel to stop.
class TForm_ConfirmWindow : public TMessageForm {
    Q_OBJECT
public:
    TForm_ConfirmWindow();

    QPushButton *Button_ConfirmWindowYes, *Button_ConfirmWindowNo, *Button_ConfirmWindowCancel,
        *Button_ConfirmWindowAll;
};
extern TForm_ConfirmWindow *Form_ConfirmWindow;
