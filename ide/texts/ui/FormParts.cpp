#include "ide/texts/ui/FormParts.h"

#include "ide/texts/Multilanguage.h"
#include "platform/controls/Form.h"

#include <QAbstractButton>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QTabWidget>
#include <QVBoxLayout>

static QTabWidget *TabsOf(const QWidget &page) {
    const QWidget *stack = page.parentWidget();
    return stack ? qobject_cast<QTabWidget *>(stack->parentWidget()) : nullptr;
}

static void ShowText(QWidget &control, const QString &text) {
    if (auto *label = qobject_cast<QLabel *>(&control)) return label->setText(text);
    if (auto *button = qobject_cast<QAbstractButton *>(&control)) return button->setText(text);
    if (auto *group = qobject_cast<QGroupBox *>(&control)) return group->setTitle(text);
    if (QTabWidget *tabs = TabsOf(control)) return tabs->setTabText(tabs->indexOf(&control), text);
    control.setWindowTitle(text);
}

void ShowTexts(TLanguageCategory category, const QList<QWidget *> &controls) {
    for (int i = 0; i < controls.size(); ++i)
        if (controls[i]) ShowText(*controls[i], category(g_iLanguage, i));
}

QBoxLayout *ButtonRow(const QList<QWidget *> &buttons) {
    auto *row = new QHBoxLayout;
    row->addStretch();
    for (QWidget *button : buttons)
        row->addWidget(button);
    return row;
}

QBoxLayout *OkCancelRow(TForm &form, QPushButton *ok, QPushButton *cancel) {
    QObject::connect(ok, &QPushButton::clicked, &form, &TForm::accept);
    QObject::connect(cancel, &QPushButton::clicked, &form, &TForm::reject);
    return ButtonRow({ok, cancel});
}

QGroupBox *GroupOf(const QList<QWidget *> &controls) {
    auto *group = new QGroupBox;
    auto *column = new QVBoxLayout(group);
    for (QWidget *control : controls)
        column->addWidget(control);
    column->addStretch();
    return group;
}
