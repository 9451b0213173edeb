#pragma once

#include "ide/texts/ui/MessageForm.h"

class QCheckBox;

// The yes-or-no question of all commands. Esc and the close box give mrCancel: act on mrYes only.
class TForm_YesNoWindow : public TMessageForm {
    Q_OBJECT
public:
    TForm_YesNoWindow();
    void ShowSkipCheckBox(bool show); // switch it off again after the question
    bool IsSkipChecked() const;       // only a box that is shown counts

    QPushButton *Button_YesNoWindowYes, *Button_YesNoWindowNo;
    QCheckBox *ck_Skip;
};
extern TForm_YesNoWindow *Form_YesNoWindow;
