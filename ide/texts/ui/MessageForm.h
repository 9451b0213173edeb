#pragma once

#include "platform/controls/Form.h"

#include <QList>

class QBoxLayout;
class QLabel;
class QPushButton;

// A window with one text and a row of buttons, each of which closes it with a result of its own. The first
// button is the default. In a scripted test it is answered like a message box, by its text.
class TMessageForm : public TForm {
    Q_OBJECT
    Q_PROPERTY(QString Message READ Message)
public:
    QString Message() const;
    void SetMessage(quint32 language, const QString &caption, const QString &message);
    void SetDefault(QPushButton *button) {
        m_pDefault = button;
    } // at the next showing, in place of the first

protected:
    enum TPicture { NoPicture, Question };
    explicit TMessageForm(TPicture picture = NoPicture);
    QPushButton *AddAnswer(int messageText, int result); // its caption is an entry of GetLangMessage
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
