#pragma once

#include <QList>
#include <QString>

// A C type as the variable table writes it ("const char[4]*", "USHORT long") or as an element of the tree has
// it ("DATA_TYPE_pINT").
class TVariableType {
public:
    explicit TVariableType(QString text = {});

    bool IsConst = false;     // or "const_t": constants that fill whole program words
    bool IsWholeWord = false; // "const_t"
    QList<int> Dimensions;    // 0 where the text leaves one open
    int Pointers = 0;         // how many "*"

    bool IsArray() const { return !Dimensions.isEmpty(); }
    bool IsPointer() const { return Pointers > 0 && !IsArray(); }
    bool IsVoidPointer() const { return IsPointer() && Pointers == 1 && m_Word == "void"; }
    bool IsComposite() const { return m_IsComposite; } // structures, unions, and what is made of them
    bool IsCharacter() const;
    bool IsFloat() const;
    bool IsBit() const;
    bool IsSigned() const;
    bool IsKnownNumber() const; // no pointer, composite or type name that only the program knows
    // Bytes of the value at the end of all elements and pointers; 0 when the text does not tell. The width
    // of a double is the project's choice.
    int Size(int doubleSize) const;

    // What an element is, or what a pointer leads to.
    TVariableType Element() const;
    TVariableType Target() const;
    QString Tag() const; // how the tree calls it
    QString Word() const { return m_Word; }

private:
    QString m_Word;
    int m_nRow = 0;
    bool m_IsComposite = false;
};
