#include "ide/texts/ui/MessageForm.h"

#include "ide/texts/Multilanguage.h"

#include <QLabel>
#include <QPushButton>
#include <QStyle>
#include <QVBoxLayout>

TMessageForm::TMessageForm(TPicture picture)
    : m_Message(new QLabel), m_Rows(new QVBoxLayout(this)), m_AnswerRow(new QHBoxLayout) {
    m_Message->setTextFormat(Qt::PlainText);
    m_Message->setAlignment(Qt::AlignCenter);
    m_Message->setWordWrap(true);
    m_Message->setMinimumSize(420, 40);

    auto *top = new QHBoxLayout;
    if (picture == Question) {
        auto *icon = new QLabel;
        icon->setPixmap(style()->standardIcon(QStyle::SP_MessageBoxQuestion).pixmap(32));
        top->addWidget(icon);
    }
    top->addWidget(m_Message, 1);
    m_Rows->addLayout(top);
    m_Rows->addLayout(m_AnswerRow);
    m_Rows->setContentsMargins(16, 16, 16, 12);
    m_Rows->setSpacing(12);
    m_Rows->setSizeConstraint(QLayout::SetFixedSize);
    m_AnswerRow->addStretch();
    m_AnswerRow->addStretch();
}

QPushButton *TMessageForm::AddAnswer(int messageText, int result) {
    auto *button = new QPushButton;
    connect(button, &QPushButton::clicked, this, [this, result] { done(result); });
    m_AnswerRow->insertWidget(m_AnswerRow->count() - 1, button);
    m_Answers.append({button, messageText});
    return button;
}

void TMessageForm::AddBelowMessage(QWidget *control) {
    m_Rows->insertWidget(m_Rows->count() - 1, control, 0, Qt::AlignHCenter);
}

QString TMessageForm::Message() const { return m_Message->text(); }

void TMessageForm::SetMessage(quint32 language, const QString &caption, const QString &message) {
    setWindowTitle(caption);
    m_Message->setText(message);
    for (const auto &[button, text] : m_Answers)
        button->setText(GetLangMessage(language, text));
}

void TMessageForm::FormShow() {
    QPushButton *button = m_pDefault ? m_pDefault : m_Answers.first().Button;
    m_pDefault = nullptr;
    button->setDefault(true);
    button->setFocus();
}
