#include "ide/variables/CfnVarTable.h"

#include "platform/Files.h"
#include "platform/Paths.h"

#include <QRegularExpression>
#include <QSet>

#include <algorithm>
#include <optional>

static QStringList FieldsOf(const QString &line) { return line.simplified().split(' ', Qt::SkipEmptyParts); }

// Replaces unsigned types with their short names: "const unsigned char[4]" becomes "const BYTE[4]".
static QString NormalizeTypeText(const QString &type) {
    if (!type.contains("unsigned") && !type.contains("signed bit")) return type;
    QString qualifier;
    if (type.contains("const"))
        qualifier = "const ";
    else if (type.contains("static"))
        qualifier = "static ";
    for (const auto &[words, name] : {std::pair("unsigned char", "BYTE"),
                                      {"unsigned long", "ULONG"},
                                      {"unsigned int", "UINT"},
                                      {"signed bit", "bit"}})
        if (const int at = type.indexOf(words); at >= 0)
            return qualifier + name + type.mid(at + qstrlen(words));
    return type;
}

static constexpr int LargestMemory = 0x10000;

// Reads the address, the plane and the bits of a variable. Examples: "1A" is a hexadecimal address,
// "@26:FPLANE" is a decimal address in the F-plane, "@3.5" is bit 5 of the byte at address 3, "1:0~2" means
// bits 0 to 2 of a member with offset 1, and "1A:PROM" is the address of a constant in a function.
static void ReadAddress(const QString &text, TCfnVariable &variable) {
    const bool isDecimal = text.startsWith('@');
    const QString plain = text.mid(isDecimal);
    const int end = std::min(uint(plain.indexOf('.')), uint(plain.indexOf(':')));
    const uint address = plain.left(end).toUInt(nullptr, isDecimal ? 10 : 16);
    variable.Address = address < LargestMemory ? int(address) : -1; // FFFFFFFF means "no address"
    if (end < 0) return;
    const QString rest = plain.mid(end + 1), plane = plain.section(':', 1);
    if (plain[end] == '.') variable.Bits = rest.section(':', 0, 0);
    if (!plane.isEmpty() && QString("FRP").contains(plane[0]))
        variable.Plane = plane[0];
    else if (!plane.isEmpty())
        variable.Bits = plane;
}

// Reads a line such as "count unsigned int 2 30". It contains the name, the words of the type, the size and
// the address. If members follow, the line ends with the nesting level and "{": "rx struct Reading 2 30 0 {".
//
// If the word "struct" is missing, this function adds it, also to the types of pointers to such a structure.
// To recognize these pointers, it collects the names of the structures in "structures".
static std::optional<TCfnVariable> ReadVariable(const QString &line, QSet<QString> &structures) {
    TCfnVariable variable;
    variable.IsComposite = line.endsWith('{');
    QStringList fields = FieldsOf(variable.IsComposite ? line.chopped(1) : line);
    if (variable.IsComposite && fields.size() > 4) fields.removeLast();
    if (fields.size() < 4) return {};
    variable.Name = fields.takeFirst();
    ReadAddress(fields.takeLast(), variable);
    variable.Size = std::clamp(fields.takeLast().toInt(), 0, LargestMemory);
    static const QRegularExpression keyword("^(struct|union)");
    if (fields.filter(keyword).isEmpty()) {
        const QString name = fields.last().section('*', 0, 0).section('[', 0, 0);
        if (variable.IsComposite) structures << name;
        if (structures.contains(name)) fields.last().prepend("struct ");
    }
    variable.Type = NormalizeTypeText(fields.join(' '));
    return variable;
}

static int MemoryClassOf(const TCfnVariable &variable, bool isGlobal) {
    if (variable.Plane == 'P') return 0;
    if (!variable.Type.contains("const")) return 1;
    if (variable.Type.contains('*') && !variable.Type.contains('[')) return 9;
    return isGlobal ? 0 : 1;
}

namespace {

// Calculates the offsets of the members of a structure or union. The offsets in the table are only reliable
// before the first member that is itself a structure or union. This member and all later members start where
// the previous member ends.
class TMemberLayout {
public:
    explicit TMemberLayout(bool isUnion) : m_IsUnion(isUnion) {}

    int Add(const TCfnVariable &member) {
        const int tableOffset = member.Address;
        const bool isField = !member.Bits.isEmpty() && !member.IsComposite;
        int offset = tableOffset;
        if (!m_IsUnion && (m_IsAfterComposite || member.IsComposite))
            offset = isField && m_IsAfterField ? tableOffset + m_FieldShift : SkipFields(m_End);
        m_IsAfterComposite |= member.IsComposite;
        if (isField) { // the next bit field may share a byte with this one
            m_FieldShift = offset - tableOffset;
            m_Fields.emplace_back(offset, offset + member.Bits.section('~', -1).toInt() / 8 + 1);
        } else {
            m_End = offset + member.Size;
        }
        m_IsAfterField = isField;
        return offset;
    }

private:
    // Returns the offset after any bit fields at this offset. Some compilers list the bit fields of a
    // structure before its other members, even if the bit fields are stored between these members.
    int SkipFields(int offset) const {
        for (const auto &[begin, end] : m_Fields)
            if (begin <= offset && offset < end) offset = end;
        return offset;
    }

    bool m_IsUnion, m_IsAfterComposite = false, m_IsAfterField = false;
    int m_End = 0;        // the end of the last member that is not a bit field
    int m_FieldShift = 0; // the calculated offset minus the table's offset, for consecutive bit fields
    std::vector<std::pair<int, int>> m_Fields; // the first byte of each bit field, and the byte after it
};

} // namespace

static constexpr int LevelLimit = 9;

// Reads the members of a structure or union. Before the call, "next" is the index of the first member's line.
// Afterwards, it is the index of the line after the closing brace.
static void ReadMembers(const QStringList &lines, int &next, TCfnVariable &parent, QSet<QString> &structures,
                        int level = 1) {
    TMemberLayout layout(parent.Type.contains("union"));
    while (next < lines.size()) {
        const QString line = lines[next++].trimmed();
        if (line.startsWith('}') || line.endsWith('}')) return;
        auto member = ReadVariable(line, structures);
        if (!member) continue;
        member->Offset = layout.Add(*member);
        member->Address = parent.Address + member->Offset;
        member->MemoryClass = parent.MemoryClass;
        member->Plane = parent.Plane;
        if (member->IsComposite && level < LevelLimit)
            ReadMembers(lines, next, *member, structures, level + 1);
        parent.Members.push_back(std::move(*member));
    }
}

// Reads a line such as "*GLOBAL_FILE:C:\work\main.c", which starts the variables of a file. If the compiler
// has used a copy in the build folder DEBUGFILE, the path of the original file is stored.
void CCfnVarTable::ReadFileHeader(const QString &line) {
    const QString path = line.section(':', 1).trimmed(), extension = ExtensionOf(path).toLower();
    const bool isAuto = line.startsWith("*AUTO_FILE:") || line.startsWith("*LOCAL_FILE:");
    if (!isAuto && !line.startsWith("*GLOBAL_FILE:")) return;
    m_bGlobal = !isAuto;
    const bool isHeader = isAuto ? extension == ".h" : extension != ".c";
    QString name = WithExtension(path, isHeader ? ".h" : ".c");
    name.remove("DEBUGFILE\\").remove("DEBUGFILE/");
    m_File = AsOnDisk(name);
    if (!isAuto || !isHeader) (isAuto ? m_Autos : m_Globals).push_back({m_File, {}, 0, 0, {}});
}

// Reads a line such as "@main 10 4F {", which starts the variables of a function. The numbers are the
// addresses of its first and last instruction, except in a PICC table, see TVariable::SetIsPiccTable().
void CCfnVarTable::ReadFunction(const QString &line) {
    const QStringList fields = FieldsOf(line.mid(1).section('{', 0, 0));
    m_Autos.push_back({m_File,
                       fields.value(0),
                       fields.value(1).toInt(nullptr, 16),
                       fields.value(2).toInt(nullptr, 16),
                       {}});
    m_bGlobal = false;
}

bool CCfnVarTable::LoadFromFile(const QString &path) {
    const auto lines = ReadLines(path, 0);
    if (!lines) return false;
    *this = {};
    QSet<QString> structures;
    for (int next = 0; next < lines->size();) {
        const QString line = (*lines)[next++].trimmed();
        if (line.isEmpty() || line.startsWith('}') || line.endsWith('}')) continue;
        if (line.startsWith('*')) {
            ReadFileHeader(line);
        } else if (line.startsWith('@')) {
            ReadFunction(line);
        } else if (line.startsWith("BITATBANK1SIZE")) {
            m_nBitAtBank1Size = line.section('=', 1).trimmed().toInt();
        } else if (auto variable = ReadVariable(line, structures)) {
            variable->MemoryClass = MemoryClassOf(*variable, m_bGlobal);
            if (variable->IsComposite) ReadMembers(*lines, next, *variable, structures);
            auto &blocks = m_bGlobal ? m_Globals : m_Autos;
            if (!blocks.empty()) blocks.back().Variables.push_back(std::move(*variable));
        }
    }
    const QString folder = FolderOf(path);
    (void)WriteFile(JoinPath(folder, "global-cfn.txt"), Records(m_Globals).join("\r\n").toUtf8());
    (void)WriteFile(JoinPath(folder, "Auto-cfn.txt"), Records(m_Autos).join("\r\n").toUtf8());
    return true;
}

static void AddRecords(QStringList &records, const TCfnBlock &block,
                       const std::vector<TCfnVariable> &variables, bool isGlobal, int level) {
    for (const TCfnVariable &variable : variables) {
        QStringList fields{isGlobal ? "G" : "A"};
        if (variable.IsComposite) fields[0] = '{' + fields[0] + QString::number(level);
        if (!isGlobal) fields << block.Function;
        fields << variable.Name << variable.Type << QString::number(variable.MemoryClass)
               << QString::number(variable.Size) << QString::number(variable.Address, 16);
        if (isGlobal) fields << variable.Plane;
        if (!variable.Bits.isEmpty()) fields << variable.Bits;
        records << fields.join(';');
        if (!variable.IsComposite) continue;
        AddRecords(records, block, variable.Members, isGlobal, level + 1);
        records << "};" + QString::number(level - 1);
    }
}

QStringList CCfnVarTable::Records(const std::vector<TCfnBlock> &blocks) const {
    QStringList records;
    const bool isGlobal = &blocks == &m_Globals;
    for (size_t i = 0; i < blocks.size(); ++i) {
        const TCfnBlock &block = blocks[i];
        size_t count = block.Variables.size();
        if (block.Function.isEmpty()) { // the number for a file includes the variables of its functions
            for (size_t j = i + 1; j < blocks.size() && !blocks[j].Function.isEmpty(); ++j)
                count += blocks[j].Variables.size();
            records << QString("*;%1;%2").arg(block.File).arg(count);
        } else {
            records << QString("@;%1;%2;%3;%4;%5")
                           .arg(block.File, block.Function)
                           .arg(count)
                           .arg(block.FirstPC, 0, 16)
                           .arg(block.LastPC, 0, 16);
        }
        AddRecords(records, block, block.Variables, isGlobal, 1);
    }
    return records;
}
