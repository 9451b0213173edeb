#pragma once

#include <QString>

#include <cstdint>
#include <optional>
#include <set>
#include <vector>

// The code of one source line. A line may have several records.
struct SCD {
    QString strFullName;
    int uiFileIndex = 0; // in the file list of the record's block
    int uiLine = 0;
    uint32_t uiFirstAddress = 0, uiLastAddress = 0; // both belong to the line
    int uiRepeatPCCount = 0; // earlier records at the same single address, which this one replaced
    int uiPreviousLine = 0;  // of the record before it in the file
    int Copy = 0; // each source that includes a header has the header's code anew: which one this is

    bool IsInC() const;
};

// Which source line a program address belongs to, from the ".scd" file of the last build.
// Lookups give the first record that fits, -1 when none does; letter case of file names does not matter.
class TSCDObject {
public:
    void LoadFromFile(const QString &path); // without the file everything stays
    void Clear() { m_Records.clear(); }

    int GetCount() const { return m_Records.size(); }
    const std::vector<SCD> &Records() const { return m_Records; }
    QString GetFileNameAt(int index) const { return m_Records[index].strFullName; }
    int GetLineAt(int index) const { return m_Records[index].uiLine; }
    const SCD *FindAddress(uint32_t address) const; // null when no line has it

    int GetLineOfAddress(uint32_t address, QString &fileName) const; // keeps fileName when there is none
    int GetLineOfAddressInFile(uint32_t address, const QString &fileName) const;
    int GetLineRangeOfAddress(uint32_t address, QString &fileName, int &first, int &last) const;

    // Where the program comes to the line: one address for each copy of its code.
    std::set<uint32_t> GetAddressesOfLine(const QString &fileName, int line) const;
    // The number of records, of one copy or of all; first and last become the range that ends highest, when
    // it ends above last.
    int GetRecordCountOfLine(const QString &fileName, int line, int &first, int &last,
                             std::optional<int> copy = {}) const;

    int GetMainAddress() const { return m_MainAddress; } // the program's entry
    // A C program begins with a jump there, which counts as a line of main.
    bool IsJumpToMain(uint32_t address) const;

private:
    bool ReadRecords(const QStringList &lines, int from);
    void Add(SCD record);
    void CountCopies();

    std::vector<SCD> m_Records;
    uint32_t m_MainAddress = 0;
};
