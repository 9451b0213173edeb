#pragma once

#include "platform/controls/Form.h"

#include <QList>

class QBoxLayout;
class QLabel;
class QPushButton;

// The base class of windows that show a message or a question and a row of buttons. Each button closes the
// window with its own result. The first button is the default button. Tests with TScriptedDialogs answer such
// a window like a message box: they read its text from the property "Message".
class TMessageForm : public TForm {
    Q_OBJECT
    Q_PROPERTY(QString Message READ Message)
public:
    QString Message() const;
    void SetMessage(quint32 language, const QString &caption, const QString &message);
    // Selects another default button, but only for the next time the window is shown.
    void SetDefault(QPushButton *button) { m_pDefault = button; }

protected:
    enum TPicture { NoPicture, Question };
    explicit TMessageForm(TPicture picture = NoPicture);
    QPushButton *AddAnswer(int messageText, int result); // messageText is the TMessageText of the caption
    void AddBelowMessage(QWidget *control);
    void FormShow() override;

private:
    struct TAnswer {
        QPushButton *Button;
        int Text;
    };
    QLabel *m_Message;
    QBoxLayout *m_Rows, *m_AnswerRow;
    QList<TAnswer> m_Answers;
    QPushButton *m_pDefault = nullptr;
};
