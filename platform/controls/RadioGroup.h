#pragma once

#include <QButtonGroup>
#include <QGroupBox>

// A titled group of choices, of which one holds at most.
class TRadioGroup : public QGroupBox {
    Q_OBJECT
public:
    explicit TRadioGroup(int columns = 1, const QStringList &items = {});
    void SetItems(const QStringList &items); // none of them is chosen
    QStringList Items() const;

    int ItemIndex() const { return m_Buttons.checkedId(); } // -1: none
    void SetItemIndex(int index);                           // one that does not exist chooses none
    QString ItemText() const;                               // of the chosen one

private:
    int m_Columns;
    QButtonGroup m_Buttons;
};
