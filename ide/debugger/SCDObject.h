#pragma once

#include <QString>

#include <compare>
#include <cstdint>
#include <optional>
#include <set>
#include <vector>

// A record of the correlation table: a source line and the addresses of its machine code. A line has several
// records if its code consists of several pieces.
struct SCD {
    QString strFullName;
    int uiFileIndex = 0; // the file's index in the file list that precedes the record in the ".scd" file
    int uiLine = 0;
    uint32_t uiFirstAddress = 0, uiLastAddress = 0; // the last address belongs to the line, too
    int uiRepeatPCCount = 0; // the number of earlier records that this record has replaced
    int uiPreviousLine = 0;  // uiLine of the previous record
    // Distinguishes the copies of a function. The program contains a copy of a header's function for each
    // source file that includes the header. If the program and an interrupt call the same function, the
    // external compiler creates a copy for the interrupt. The copies are in different blocks of the ".scd"
    // file, or code of other files is between them.
    struct TCopy {
        int Block = 0;
        int Section = 0; // a section ends where the next address belongs to another file
        auto operator<=>(const TCopy &) const = default;
    } Copy{};

    bool IsInC() const;
};

// The correlation table (".scd"), which a build creates. It assigns program addresses to source lines.
// Functions that search for an address use the first matching record, and return -1 if there is none.
class TSCDObject {
public:
    void LoadFromFile(const QString &path); // if the file does not exist, nothing changes
    void Clear() { m_Records.clear(); }

    int GetCount() const { return m_Records.size(); }
    const std::vector<SCD> &Records() const { return m_Records; }
    QString GetFileNameAt(int index) const { return m_Records[index].strFullName; }
    int GetLineAt(int index) const { return m_Records[index].uiLine; }
    const SCD *FindAddress(uint32_t address) const; // null if there is none

    // Also stores the path of the line's file in fileName. If no line has this address, fileName does
    // not change.
    int GetLineOfAddress(uint32_t address, QString &fileName) const;
    int GetLineOfAddressInFile(uint32_t address, const QString &fileName) const;
    // Also stores the addresses of the record in first and last. If no line has this address, fileName is ""
    // and both addresses are 0.
    int GetLineRangeOfAddress(uint32_t address, QString &fileName, int &first, int &last) const;

    // Returns the addresses at which the program reaches the line: one for each copy of its code.
    std::set<uint32_t> GetAddressesOfLine(const QString &fileName, int line) const;
    // Returns the number of records that the line has in this copy of its code, or in all copies if "copy" is
    // empty. "first" and "last" must be 0 before the call. Afterwards, they contain the addresses of the
    // record with the highest last address.
    int GetRecordCountOfLine(const QString &fileName, int line, int &first, int &last,
                             std::optional<SCD::TCopy> copy = {}) const;

    int GetMainAddress() const { return m_MainAddress; } // the address of main(); 0: unknown
    // Returns true if the address is 0 and the table assigns it to a C source file. In this case, the address
    // only contains a jump to main().
    bool IsJumpToMain(uint32_t address) const;

private:
    bool ReadRecords(const QStringList &lines, int from);
    void Add(SCD record);
    void NumberSections();

    std::vector<SCD> m_Records;
    uint32_t m_MainAddress = 0;
};
