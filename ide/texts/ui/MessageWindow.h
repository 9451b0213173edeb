#pragma once

#include "ide/texts/ui/MessageForm.h"

// The notice of all commands.
class TForm_MessageWindow : public TMessageForm {
    Q_OBJECT
public:
    TForm_MessageWindow();

    enum TStyle { Plain, Corvo95ToCorvo96, Corvo75ToCorvo76 }; // the latter show how the two chips differ
    // Returns when the user has closed the window.
    void ShowModalMessage(quint32 language, const QString &caption, int style, const QString &text);

    QLabel *Image_MessageWindowPicture;
    QPushButton *Button_MessageWindowOK;
};
extern TForm_MessageWindow *Form_MessageWindow;
