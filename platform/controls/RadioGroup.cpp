#include "platform/controls/RadioGroup.h"

#include <QGridLayout>
#include <QRadioButton>

TRadioGroup::TRadioGroup(int columns, const QStringList &items) : m_Columns(columns) {
    auto *grid = new QGridLayout(this);
    grid->setColumnStretch(columns, 1);
    SetItems(items);
}

void TRadioGroup::SetItems(const QStringList &items) {
    qDeleteAll(m_Buttons.buttons());
    for (int i = 0; i < items.size(); ++i) {
        auto *button = new QRadioButton(items[i]);
        m_Buttons.addButton(button, i);
        static_cast<QGridLayout *>(layout())->addWidget(button, i / m_Columns, i % m_Columns);
    }
}

QStringList TRadioGroup::Items() const {
    QStringList items;
    for (const QAbstractButton *button : m_Buttons.buttons())
        items << button->text();
    return items;
}

void TRadioGroup::SetItemIndex(int index) {
    m_Buttons.setExclusive(false);
    for (QAbstractButton *button : m_Buttons.buttons())
        button->setChecked(m_Buttons.id(button) == index);
    m_Buttons.setExclusive(true);
}

QString TRadioGroup::ItemText() const {
    return m_Buttons.checkedButton() ? m_Buttons.checkedButton()->text() : QString();
}
