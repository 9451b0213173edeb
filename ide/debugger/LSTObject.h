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
    QString strOPCodeName;    // the mnemonic, at most 19 characters
    int32_t uiSubCode = -1;   // the first operand; -1: none
    int32_t uiParameter = -1; // the second operand; -1: none
    int32_t uiListLine = -1;  // the word's line in the listing, starting at 1; -1: not in the listing
};

// The program words of a listing. There are two kinds: the disassembly of the whole program, in which the
// index of a record is its address, and the listing that the assembler writes for one source file. Unless
// noted otherwise, the functions return -1 if there is no such record.
class TLSTObject {
public:
    // Reads a disassembly (".dlst"). If the file does not exist, the table is empty.
    void LoadFromFile(const QString &path);
    // Reads the listing of an assembler (".lst"). If the file does not exist, nothing changes. isOwnBrand:
    // false skips the first line, which is a title in the listings of other brands.
    void LoadFromAsmListFile(const QString &path, bool isOwnBrand = true);

    uint32_t GetCount() const { return m_Records.size(); }
    LST GetRecord(uint32_t index) const; // all members are 0 if there is no such record
    int GetProgramCount(uint32_t index) const;
    int GetOPCode(uint32_t index) const;
    QString GetOPCodeName(uint32_t index) const;
    int GetSubCode(uint32_t index) const;
    int GetParameter(uint32_t index) const;
    int GetListLineAt(uint32_t index) const; // 0 if the table is empty
    bool IsProgrammed(uint32_t index) const;

    int GetAddressOfListLine(int line) const;
    int GetListLineOfAddress(uint32_t address) const; // 0 if the table is empty

    QString GetText() const;        // returns one line for each record
    QString GetListingText() const; // returns the assembler's listing, or "0" if none was loaded

    // Returns the value of a constant in the ROM as hexadecimal digits. "words" is its size in program
    // words. Constants of the type "const_t" use whole program words. Other constants only use the low byte
    // of each word.
    QString GetConstValue(uint32_t address, int words, const QString &type) const;

private:
    const LST *At(uint32_t index) const { return index < m_Records.size() ? &m_Records[index] : nullptr; }
    const LST *OfAddress(uint32_t address) const;

    std::vector<LST> m_Records;
    std::optional<QStringList> m_AsmLines;
};
