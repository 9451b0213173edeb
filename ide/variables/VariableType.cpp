#include "ide/variables/VariableType.h"

#include <algorithm>
#include <iterator>

// The basic types of the compilers. All other types are treated like "int".
static const struct TRow {
    const char *Word, *Tag;
    int Size;
    bool IsSigned;
} Rows[] = {
    {"int", "INT", 2, true},
    {"char", "CHAR", 1, true},
    {"BYTE", "BYTE", 1, false},
    {"bit", "BIT", 1, false},
    {"UINT", "UINT", 2, false},
    {"unsigned", "UINT", 2, false},
    {"short", "SHORT", 2, true},
    {"USHORT", "USHORT", 2, false},
    {"unsigned short", "USHORT", 2, false},
    {"long", "LONG", 4, true},
    {"ULONG", "ULONG", 4, false},
    {"short long", "SHORT_LONG", 3, true},
    {"USHORT long", "USHORT_LONG", 3, false},
    {"unsigned short long", "USHORT_LONG", 3, false},
    {"float", "FLOAT", 3, true},
    {"double", "DOUBLE", 3, true},
};
enum { IntRow, CharRow, ByteRow, BitRow, DoubleRow = std::size(Rows) - 1, FloatRow = DoubleRow - 1 };

static int RowOf(const QString &word) {
    const auto row = std::find_if(std::begin(Rows), std::end(Rows),
                                  [&](const TRow &row) { return word == row.Word || word == row.Tag; });
    return row == std::end(Rows) ? IntRow : int(row - Rows);
}

TVariableType::TVariableType(QString text) {
    const int suffixStart = int(
        std::find_if(text.begin(), text.end(), [](QChar c) { return c == '[' || c == '*'; }) - text.begin());
    if (suffixStart < text.size()) {
        const QString suffix = text.mid(suffixStart);
        text.truncate(suffixStart);
        Pointers = std::min(int(suffix.count('*')), 16); // only a damaged table contains more
        for (const QString &dimension : suffix.split('[').mid(1))
            Dimensions << std::max(dimension.section(']', 0, 0).toInt(), 0);
    }
    QStringList words = text.split(' ', Qt::SkipEmptyParts);
    IsWholeWord = words.removeAll("const_t") > 0;
    IsConst = words.removeAll("const") > 0 || IsWholeWord;
    words.removeAll("static");
    if (words.size() > 1) words.removeAll("signed");
    m_Word = words.join(' ');
    m_IsComposite = m_Word.startsWith("struct") || m_Word.startsWith("union");
    m_nRow = RowOf(m_Word.startsWith("DATA_TYPE_") ? m_Word.mid(10) : m_Word);
}

bool TVariableType::IsCharacter() const { return m_nRow == CharRow || m_nRow == ByteRow; }
bool TVariableType::IsFloat() const { return m_nRow >= FloatRow; }
bool TVariableType::IsBit() const { return m_nRow == BitRow; }
bool TVariableType::IsSigned() const { return Rows[m_nRow].IsSigned && !m_Word.contains("unsigned"); }

bool TVariableType::IsKnownNumber() const { return !Pointers && m_Word == Rows[m_nRow].Word; }

int TVariableType::Size(int doubleSize) const {
    if (m_IsComposite) return 0;
    return m_nRow == DoubleRow ? doubleSize : Rows[m_nRow].Size;
}

TVariableType TVariableType::Element() const {
    TVariableType element = *this;
    element.Dimensions.clear();
    return element;
}

TVariableType TVariableType::Target() const {
    TVariableType target = *this;
    --target.Pointers;
    return target;
}

QString TVariableType::Tag() const {
    QString constant;
    if (IsWholeWord)
        constant = "const_t ";
    else if (IsConst)
        constant = "const ";
    if (m_IsComposite) return constant + m_Word + QString(Pointers, '*');
    return constant + "DATA_TYPE_" + QString(Pointers, 'p') + Rows[m_nRow].Tag;
}
