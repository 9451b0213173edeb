#pragma once

#include <QComboBox>

// The input field for the text to find. Its list offers the texts of earlier searches.
class TSearchBox : public QComboBox {
public:
    TSearchBox();
    QStringList List() const;
    void SetList(const QStringList &texts); // does not change the entered text
    void Focus();                           // sets the focus and selects the text, so that typing replaces it
};
