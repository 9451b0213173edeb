#pragma once

#include <QList>
#include <QString>

// A C type. The constructor reads the type's name in the compiler's variable table, such as "const char[4]",
// or in the variable tree, such as "DATA_TYPE_INT".
class TVariableType {
public:
    explicit TVariableType(QString text = {});

    bool IsConst = false;     // true for "const" and "const_t"
    bool IsWholeWord = false; // true for "const_t": values use whole program words, not just the low bytes
    QList<int> Dimensions;    // the dimensions of an array; 0 for "[]"
    int Pointers = 0;         // the number of "*"

    bool IsArray() const { return !Dimensions.isEmpty(); }
    bool IsPointer() const { return Pointers > 0 && !IsArray(); }
    bool IsVoidPointer() const { return IsPointer() && Pointers == 1 && m_Word == "void"; }
    // Returns true for structures and unions, for arrays of them and for pointers to them.
    bool IsComposite() const { return m_IsComposite; }
    bool IsCharacter() const;
    bool IsFloat() const;
    bool IsBit() const;
    bool IsSigned() const;
    bool IsKnownNumber() const; // true for numbers of a basic type, false for types that the program defines
    // Returns the size of a single value in bytes: 4 for "long", but also for "long[3]" and "long*". Returns
    // 0 for structures and unions. The size of a double depends on the project's settings.
    int Size(int doubleSize) const;

    TVariableType Element() const; // the type of an array's elements
    TVariableType Target() const;  // the type that a pointer points to
    QString Tag() const;           // the name in the tree, such as "DATA_TYPE_pINT" for "int*"
    QString Word() const { return m_Word; }

private:
    QString m_Word;
    int m_nRow = 0;
    bool m_IsComposite = false;
};
