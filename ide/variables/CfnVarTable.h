#pragma once

#include <QChar>
#include <QStringList>

#include <vector>

// A C variable of the program, or a member of a structure or union.
struct TCfnVariable {
    QString Name, Type;       // for example "count" and "UINT[4]"
    int MemoryClass = 1;      // 0: in the program memory, 1: in RAM, 9: a pointer to constants
    int Size = 0;             // in bytes, or in words if the variable is in the program memory
    int Address = 0;          // the address in the table; -1: none. See TFPlane::IndexOfTableAddress()
    int Offset = 0;           // the distance of a member from the start of its structure
    QChar Plane = 'F';        // 'F' or 'R' for the planes of the RAM, 'P' for the program memory
    QString Bits;             // "3" for bit 3, "0~2" for bits 0 to 2, "" for whole bytes
    bool IsComposite = false; // true for structures and unions, for arrays of them and for pointers to them
    std::vector<TCfnVariable> Members;
};

// The variables that belong to a source file or to a function.
struct TCfnBlock {
    QString File, Function;      // Function is "" for the variables of the file itself
    int FirstPC = 0, LastPC = 0; // the function's first and last address, see also SetIsPiccTable()
    std::vector<TCfnVariable> Variables;
};

// Reads the table of C variables that a build creates (".cfn").
class CCfnVarTable {
public:
    // Returns false if the file cannot be read. Also writes the variables to "global-cfn.txt" and
    // "Auto-cfn.txt" in the same folder. These files help to find errors in the table of a compiler.
    bool LoadFromFile(const QString &path);

    // Returns the value for TFPlane::BitsAtBank1.
    int GetBitAtBank1Size() const { return m_nBitAtBank1Size; }

    std::vector<TCfnBlock> m_Globals; // global variables: a block for each file
    // Local variables: a block for each function. An additional block with an empty Function marks the
    // beginning of each C file.
    std::vector<TCfnBlock> m_Autos;

private:
    void ReadFileHeader(const QString &line);
    void ReadFunction(const QString &line);
    QStringList Records(const std::vector<TCfnBlock> &blocks) const;

    bool m_bGlobal = true; // true if the current line of the table belongs to m_Globals, false for m_Autos
    QString m_File;        // the source or header file that the current line belongs to
    int m_nBitAtBank1Size = 0;
};
