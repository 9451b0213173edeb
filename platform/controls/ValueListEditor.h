#pragma once

#include "platform/controls/StringGrid.h"

// A list of keys, each with a value. The program writes it; the user only reads.
class TValueListEditor : public TStringGrid {
    Q_OBJECT
public:
    explicit TValueListEditor(QWidget *parent = nullptr);

    void SetTitles(const QString &key, const QString &value);
    void Clear() { setRowCount(0); }

    // A new key gets a new row. A changed value stands out.
    void SetValue(const QString &key, const QString &value, bool changed = false);
    QString Value(const QString &key) const; // "" without such a key

private:
    void FitKeys();
    int Row(const QString &key) const;
};
