#pragma once

#include "ide/texts/ui/MessageForm.h"

// The window in which all commands show their messages. To show a message, it is usually enough to call
// ShowMessageWindow() in Messages.h.
class TForm_MessageWindow : public TMessageForm {
    Q_OBJECT
public:
    TForm_MessageWindow();

    // All styles except Plain add a picture that shows the differences between two chips.
    enum TStyle { Plain, Corvo95ToCorvo96, Corvo75ToCorvo76 };
    // Shows a message until the user closes the window. Ignores "language" and always uses g_iLanguage.
    void ShowModalMessage(quint32 language, const QString &caption, int style, const QString &text);

    QLabel *Image_MessageWindowPicture;
    QPushButton *Button_MessageWindowOK; // its caption is "Notice", not "OK"
};
extern TForm_MessageWindow *Form_MessageWindow;
