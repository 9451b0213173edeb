#pragma once

#include <QRect>
#include <QString>

#include <array>

// The settings of the editor window. They are stored in _LCDED_.INI.
struct TPanelSettings {
    QRect Window; // position and size; invalid if none are stored
    QString PatternFile;
    std::array<int, 8> ColumnWidths{}; // the columns of the memory list; 0: as wide as the content
    bool IsBinary = false;             // the memory list shows binary instead of hexadecimal numbers

    static TPanelSettings Load();
    void StoreWindow() const;
    void StorePatternFile() const;
    void StoreColumnWidths(int count) const;
    void StoreIsBinary() const;
};
