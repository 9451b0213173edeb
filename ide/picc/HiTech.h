#pragma once

#include "tools/common/CoeTable.h"

#include <QString>

#include <map>
#include <optional>
#include <set>

// Translates a program of the external C compiler into a source file for the chip maker's assembler.
class Hi_Tech {
public:
    bool LoadInstructionTable(const QString &path); // returns false if the file is missing or damaged
    // Reads the program from the compiler's HEX file, and its memory map from the ".hxl" file next to the HEX
    // file. Returns false if one of these files is missing, or if the HEX file is damaged or empty.
    bool ReadHexFile(const QString &path);
    QString Source(const QString &chipName, int romSize); // returns the assembler text

    // The program's configuration word, which is the last word between the ID words and the EEPROM data. Set
    // by Source().
    std::optional<int> m_ConfigValue;
    bool m_HasEepromData = false; // true if the program sets bytes of the EEPROM. Set by Source().

private:
    void PutBytes(qint64 address, const std::vector<std::uint8_t> &bytes);
    bool ReadCellMap(const QString &path);
    QString TranslateWord(int address, int word);
    QString FormatOperands(const TCoeEntry &entry, int address, int word);
    QString JumpTarget(int operand, int address);

    TCoeTable m_Table;
    std::map<int, int> m_Words; // the words of the program; the keys are their addresses
    std::set<int> m_EmptyCells; // addresses in the memory map that the program leaves empty
    std::set<int> m_Labels;     // the addresses of jump targets
    // The ROM page that the program has selected for its next jump. It is only used if a bit instruction (BCF
    // or BSF) is immediately before the jump, because this is how the compiler selects a page. Empty if the
    // next jump stays on the page that contains it.
    std::optional<int> m_SelectedPage;
    bool m_FollowsBitInstruction = false;
};
