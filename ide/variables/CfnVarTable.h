#pragma once

#include <QChar>
#include <QStringList>

#include <vector>

// A variable of the program, or a member of one.
struct TCfnVariable {
    QString Name, Type;  // "count", "UINT[4]"
    int MemoryClass = 1; // 0 in the program memory, 1 in RAM, 9 a pointer to constants
    int Size = 0;        // bytes; of one that lies in the program memory, words
    int Address = 0;     // as the table counts
    int Offset = 0;      // of a member, from the start of what holds it
    QChar Plane = 'F';   // or 'R'; 'P' for the program memory
    QString Bits;        // "3" one bit, "0~2" several, "" whole bytes
    bool IsComposite = false;
    std::vector<TCfnVariable> Members;
};

// The variables of a source file, or of a function.
struct TCfnBlock {
    QString File, Function; // no function: those of the file itself
    int FirstPC = 0, LastPC = 0;
    std::vector<TCfnVariable> Variables;
};

// Reads the table of C variables that a build leaves (".cfn").
class CCfnVarTable {
public:
    // False when the file cannot be read. Writes what it has read as texts beside the file, for those who
    // look for a fault in a compiler's table.
    bool LoadFromFile(const QString &path);

    int GetBitAtBank1Size() const { return m_nBitAtBank1Size; }

    std::vector<TCfnBlock> m_Globals; // a block for each file
    std::vector<TCfnBlock> m_Autos;   // a block for each file, followed by those of its functions

private:
    void ReadFileHeader(const QString &line);
    void ReadFunction(const QString &line);
    QStringList Records(const std::vector<TCfnBlock> &blocks) const;

    bool m_bGlobal = true; // the block that is being read
    QString m_File;        // the source or header that the table named last
    int m_nBitAtBank1Size = 0;
};
