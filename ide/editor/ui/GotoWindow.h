#pragma once

#include "platform/controls/Form.h"

class QLabel;
class QLineEdit;
class QPushButton;

// Asks for a line number. MainMenu_EditGoToClick() checks whether the entered text is a number.
class TForm_GotoWindow : public TForm {
    Q_OBJECT
public:
    TForm_GotoWindow();

    QLabel *Label_Goto;
    QLineEdit *Edit_Goto;
    QPushButton *Button_GotoGo, *Button_GotoCancel;

protected:
    void FormShow() override;
};
extern TForm_GotoWindow *Form_GotoWindow;
