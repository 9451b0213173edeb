#pragma once

#include <QComboBox>

// The box for a text to find, with the texts of earlier searches in its list.
class TSearchBox : public QComboBox {
public:
    TSearchBox();
    QStringList List() const;
    void SetList(const QStringList &texts); // leaves what was typed
    void Focus();                           // ready to be typed over
};
