#pragma once

#include <QRect>
#include <QString>

#include <array>

// What is remembered from one editor window to the next, in _LCDED_.INI.
struct TPanelSettings {
    QRect Window; // invalid: as the system places it
    QString PatternFile;
    std::array<int, 8> ColumnWidths{}; // 0: as wide as its content
    bool IsBinary = false;             // the list of the LCD's memory

    static TPanelSettings Load();
    void StoreWindow() const;
    void StorePatternFile() const;
    void StoreColumnWidths(int count) const;
    void StoreIsBinary() const;
};
