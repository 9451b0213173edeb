#pragma once

#include "ide/texts/ui/MessageForm.h"

// The message window of all commands. Usually, call ShowMessageWindow() in Messages.h to show a message.
class TForm_MessageWindow : public TMessageForm {
    Q_OBJECT
public:
    TForm_MessageWindow();

    // All styles except Plain add a picture that shows the differences between two chips.
    enum TStyle { Plain, Corvo95ToCorvo96, Corvo75ToCorvo76 };
    // Shows a message and waits until the user closes the window. "language" has no effect: the window always
    // uses g_iLanguage.
    void ShowModalMessage(quint32 language, const QString &caption, int style, const QString &text);

    QLabel *Image_MessageWindowPicture;
    QPushButton *Button_MessageWindowOK; // its caption is not "OK", but "Notice", like the usual title
};
extern TForm_MessageWindow *Form_MessageWindow;
