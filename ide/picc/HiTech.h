#pragma once

#include "tools/common/CoeTable.h"

#include <QString>

#include <map>
#include <optional>
#include <set>

// Turns a program of the outside C compiler back into a source of the maker's assembler.
class Hi_Tech {
public:
    bool LoadInstructionTable(const QString &path); // false when it cannot be read
    // The program, and beside it the compiler's map of the memory's cells. False when one of them is missing
    // or damaged, or there is no program.
    bool ReadHexFile(const QString &path);
    QString Source(const QString &chipName, int romSize);

    std::optional<int> m_ConfigValue; // the last word between ROM and EEPROM; known with the source

private:
    void PutBytes(qint64 address, const std::vector<std::uint8_t> &bytes);
    bool ReadCellMap(const QString &path);
    QString TranslateWord(int address, int word);
    QString FormatOperands(const TCoeEntry &entry, int address, int word);
    QString JumpTarget(int operand, int address);

    TCoeTable m_Table;
    std::map<int, int> m_Words; // by address
    std::set<int> m_EmptyCells; // between them
    std::set<int> m_Labels;
    int m_Page = 0; // of the ROM, to which the next jump leads if it was chosen right before it
    bool m_FollowsBitInstruction = false; // it may have been
};
