#pragma once

#include "platform/controls/StringGrid.h"

// A list of names ("keys") and their values, which the user cannot edit.
class TValueListEditor : public TStringGrid {
    Q_OBJECT
public:
    explicit TValueListEditor(QWidget *parent = nullptr);

    void SetTitles(const QString &key, const QString &value);
    void Clear() { setRowCount(0); }

    // Sets the value of a key, and appends a row if the key is new. "changed" shows the value in red.
    void SetValue(const QString &key, const QString &value, bool changed = false);
    QString Value(const QString &key) const; // "" if there is no such key

private:
    void FitKeys();
    int Row(const QString &key) const;
};
