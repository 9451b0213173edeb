#pragma once

#include <QString>
#include <QStringList>

#include <cstdint>
#include <optional>
#include <vector>

// One program word of a listing.
struct LST {
    static constexpr uint32_t Unprogrammed = 0x3FFF;

    uint32_t uiProgramCount = 0;
    uint32_t uiOPCode = 0;
    QString strOPCodeName;  // at most 19 characters
    int32_t uiSubCode = -1; // operands, -1 when absent
    int32_t uiParameter = -1;
    int32_t uiListLine = -1; // from 1; -1 when the listing has no line for this word
};

// The program as a table. The disassembly listing has one record a program word, so its index is the
// address. The assembler listing of a single source also has its lines, for showing them.
// Getters that find nothing give -1.
class TLSTObject {
public:
    // Reads a ".dlst" file; without the file the table is empty.
    void LoadFromFile(const QString &path);
    // Reads an assembler's ".lst" file; without the file everything stays. Listings of other brands begin
    // with a title line, which is left out.
    void LoadFromAsmListFile(const QString &path, bool isOwnBrand = true);

    uint32_t GetCount() const { return m_Records.size(); }
    LST GetRecord(uint32_t index) const; // all zero beyond the table
    int GetProgramCount(uint32_t index) const;
    int GetOPCode(uint32_t index) const;
    QString GetOPCodeName(uint32_t index) const;
    int GetSubCode(uint32_t index) const;
    int GetParameter(uint32_t index) const;
    int GetListLineAt(uint32_t index) const; // 0 when the table is empty
    bool IsProgrammed(uint32_t index) const;

    int GetAddressOfListLine(int line) const;
    int GetListLineOfAddress(uint32_t address) const; // 0 when the table is empty

    QString GetText() const;        // one line a record
    QString GetListingText() const; // the assembler listing, "0" when none was loaded

    // A constant of so many words in ROM, as hexadecimal digits. A "const_t" fills whole program words,
    // other types one byte of each.
    QString GetConstValue(uint32_t address, int words, const QString &type) const;

private:
    const LST *At(uint32_t index) const { return index < m_Records.size() ? &m_Records[index] : nullptr; }
    const LST *OfAddress(uint32_t address) const;

    std::vector<LST> m_Records;
    std::optional<QStringList> m_AsmLines;
};
