#pragma once

#include "ide/texts/ui/MessageForm.h"

class QCheckBox;

// The window for the yes-or-no questions of all commands. ShowModal() returns mrYes, mrNo, or mrCancel if the
// user closes the window with Esc or the close box.
class TForm_YesNoWindow : public TMessageForm {
    Q_OBJECT
public:
    TForm_YesNoWindow();
    // Shows or hides the check box "Don't show this message in one month !". Hide it again after the
    // question, because the other questions use the same window.
    void ShowSkipCheckBox(bool show);
    bool IsSkipChecked() const; // returns false if the check box is hidden

    QPushButton *Button_YesNoWindowYes, *Button_YesNoWindowNo;
    QCheckBox *ck_Skip;
};
extern TForm_YesNoWindow *Form_YesNoWindow;
