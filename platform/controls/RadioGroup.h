#pragma once

#include <QButtonGroup>
#include <QGroupBox>

// A group of radio buttons with a title. At most one button is selected.
class TRadioGroup : public QGroupBox {
    Q_OBJECT
public:
    explicit TRadioGroup(int columns = 1, const QStringList &items = {});
    void SetItems(const QStringList &items); // no button is selected afterwards
    QStringList Items() const;

    int ItemIndex() const { return m_Buttons.checkedId(); } // index of the selected button, or -1
    void SetItemIndex(int index);                           // selects no button if the index does not exist
    QString ItemText() const;                               // text of the selected button, or ""

private:
    int m_Columns;
    QButtonGroup m_Buttons;
};
