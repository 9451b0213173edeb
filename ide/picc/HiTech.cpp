#include "ide/picc/HiTech.h"

#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"
#include "tools/common/Disassembly.h"
#include "tools/common/HexRecord.h"

static constexpr int PageSize = 0x800, ErasedWord = 0x3FFF, PageRegister = 0x0A, PageBit = 3;
// The addresses between the ID words and the EEPROM data. They contain the configuration word.
static constexpr int ConfigBegin = 0x2004, ConfigEnd = 0x2100;

bool Hi_Tech::LoadInstructionTable(const QString &path) {
    auto table = ReadCoeTable(ReadFile(path).value_or(QByteArray()).toStdString());
    if (!table) return false;
    m_Table = std::move(*table);
    // Corrects the position of the second operand. In the table, it may begin at bit 6, but in programs of
    // this compiler, it always begins at bit 7, after a register number of seven bits.
    for (TCoeEntry &entry : m_Table)
        if (OperandsOf(entry, entry.Low(), false).second >= 0) entry.kind = TCoeKind::TwoSplitAt7;
    return true;
}

bool Hi_Tech::ReadHexFile(const QString &path) {
    m_Words.clear();
    qint64 base = 0; // added to the addresses of the following records
    for (const QString &line : ReadLines(path, 0).value_or(QStringList())) {
        THexRecord record;
        const THexError error = ReadHexRecord(line.trimmed().toStdString(), record);
        if (error == THexError::StartSymbol) continue;
        if (error != THexError::None) return false;
        if (record.Type == 0) PutBytes(base + record.Address, record.Data);
        if (record.Type == 1) return !m_Words.empty() && ReadCellMap(WithExtension(path, ".hxl"));
        if (record.Type == 2 || record.Type == 4) {
            if (record.Data.size() != 2) return false;
            base = qint64(record.Data[0] << 8 | record.Data[1]) << (record.Type == 2 ? 4 : 16);
        }
    }
    return false; // the end record is missing
}

// Stores the bytes of a record. A word may be divided between two records. Ignores bytes beyond the first
// 64K, because no chip has that much memory.
void Hi_Tech::PutBytes(qint64 address, const std::vector<std::uint8_t> &bytes) {
    for (const int byte : bytes) {
        if (address >= 0x10000) return;
        int &word = m_Words.try_emplace(int(address / 2), ErasedWord).first->second;
        word = address % 2 ? byte << 8 | (word & 0xFF) : (word & 0xFF00) | byte;
        ++address;
    }
}

// Reads the memory map. Each line consists of an address such as "00000040: " and 32 cells of two characters,
// one cell for each word. If the second character of a cell is "-", the program has no word at this address.
bool Hi_Tech::ReadCellMap(const QString &path) {
    constexpr int begin = 10, end = begin + 64;
    m_EmptyCells.clear();
    const auto lines = ReadLines(path, 0);
    for (const QString &line : lines.value_or(QStringList())) {
        if (line.mid(8, 2) != ": " || !IsHexString(line.left(8))) continue;
        const int first = line.left(8).toInt(nullptr, 16) / 2;
        for (int at = begin; at < end && at + 1 < line.size(); at += 2)
            if (const int address = first + (at - begin) / 2; line[at + 1] == '-' && !m_Words.count(address))
                m_EmptyCells.insert(address);
    }
    return lines.has_value();
}

QString Hi_Tech::TranslateWord(int address, int word) {
    const TCoeEntry *entry = word >= ErasedWord ? nullptr : FindInstruction(m_Table, word);
    if (!entry) return HexText(word, 4);
    const QString name = QString::fromStdString(entry->mnemonic),
                  operands = FormatOperands(*entry, address, word);
    m_FollowsBitInstruction = name == "BCF" || name == "BSF";
    const bool isReturn = name.startsWith("RET");
    // The instruction after a return or GOTO can only be reached by a jump from another address. Before this
    // jump, the program must have selected the page of the instruction. A jump after a conditional skip such
    // as BTFSS is also assumed to stay on its page: if a page selection were between the two, the program
    // would skip the selection instead of the jump.
    if (isReturn || name == "GOTO" || name.startsWith("BTFS") || name.endsWith("FSZ")) m_SelectedPage.reset();
    if (!operands.isEmpty()) return name.leftJustified(8) + operands;
    if (name == "RETURN") return "RET";
    if (name == "RETFIE") return "RETI";
    return name;
}

QString Hi_Tech::FormatOperands(const TCoeEntry &entry, int address, int word) {
    const TOperands operands = OperandsOf(entry, word, false);
    if (operands.first < 0) return {};
    if (entry.kind == TCoeKind::Address) return JumpTarget(operands.first, address);
    auto text = [](int value) { return "$" + QString::number(value, 16); };
    if (operands.second < 0) return text(operands.first);
    if (operands.first == PageRegister && operands.second == PageBit && entry.mnemonic.size() == 3)
        m_SelectedPage = entry.mnemonic == "BSF";
    return text(operands.first) + "," + text(operands.second);
}

// Returns the target of a jump: a label such as "_L805", or "$805" if this address is not part of the
// program. The jump only contains the lower 11 bits of the address. The upper bits are the number of a page.
// If the program selects a page immediately before the jump, it jumps to this page. Otherwise, it stays in
// the same page.
QString Hi_Tech::JumpTarget(int operand, int address) {
    if (!m_FollowsBitInstruction) m_SelectedPage.reset();
    const int target = operand + m_SelectedPage.value_or(address / PageSize) * PageSize;
    const bool hasLabel = m_Words.count(target) || m_EmptyCells.count(target);
    if (hasLabel) m_Labels.insert(target);
    return (hasLabel ? "_L" : "$") + QString::number(target, 16).toUpper();
}

QString Hi_Tech::Source(const QString &chipName, int romSize) {
    m_Labels.clear();
    m_ConfigValue.reset();
    m_HasEepromData = false;
    m_SelectedPage.reset();
    m_FollowsBitInstruction = false;
    std::map<int, QString> lines;
    auto add = [&](int address, const QString &text, const QString &code) {
        lines[address] = "\t" + text.leftJustified(16) + " ; " + HexText(address, 4) + ", " + code + "\n";
    };
    for (const auto &[address, word] : m_Words) {
        const QString text = TranslateWord(address, word);
        add(address, address < romSize ? text : ";;" + text, HexText(word, 4));
        if (address >= std::max(romSize, ConfigBegin) && address < ConfigEnd) m_ConfigValue = word;
        // Each word of the EEPROM data contains one byte. Erased bytes are 0xFF.
        if (address >= std::max(romSize, ConfigEnd) && (word & 0xFF) != 0xFF) m_HasEepromData = true;
    }
    for (int address : m_EmptyCells)
        if (address < romSize) add(address, "NOP", "  --");

    QString source = "\n;.CPU  " + chipName + "\n\n\n.code  \n\n";
    int next = 0;
    for (const auto &[address, line] : lines) {
        if (address < romSize && (address != next || m_Labels.count(address)))
            source += QString("\n.org 0x%1 \n_L%1:\n").arg(QString::number(address, 16).toUpper());
        source += line;
        next = address + 1;
    }
    return source + "\n.end  \n\n";
}
