#include "sample/toolchain/c/VariableTable.h"

#include <algorithm>

#include "tools/common/Text.h"

namespace fenncc {

namespace {

constexpr std::size_t DeepestLevel = 9;
// After this many lines for one variable, a pointer to a structure is listed without the members of the
// structure.
constexpr std::size_t ManyLines = 1000;
// The table leaves out the registers at the start of the second RAM bank, so 0xA0 is written as 0x80.
constexpr int SecondBank = 0x80, FirstOfBank = 0x20;

std::string WordOf(const TType &type) {
    if (type.kind == TType::Structure) return type.structure->isUnion ? "union" : "struct";
    if (type.kind != TType::Integer) return type.kind == TType::Bit ? "bit" : "void";
    const char *const words[][2] = {{"BYTE", "char"}, {"UINT", "int"}, {"ULONG", "long"}};
    return words[type.bytes / 2][type.isSigned];
}

// Returns a type such as "int[2][3]", "const char*" for a pointer to the ROM, or "struct[4]*" for an array
// that contains pointers.
std::string TypeText(const TShownType &shown) {
    return (shown.isConst ? "const " : "") + WordOf(*shown.word) + shown.counts + shown.pointers;
}

class TTable {
public:
    TTable(const TProgram &program, const std::vector<std::string> &files)
        : m_Program(program), m_Files(files) {}

    std::vector<std::string> Lines() {
        for (std::size_t file = 0; file < m_Files.size(); ++file)
            Globals(static_cast<int>(file));
        m_Lines.push_back("*AUTO_FILE:" + m_Files[0]);
        for (const TFunction &function : m_Program.functions)
            if (function.body) Locals(function);
        return std::move(m_Lines);
    }

private:
    void Globals(int file) {
        m_Lines.push_back("*GLOBAL_FILE:" + m_Files[static_cast<std::size_t>(file)]);
        const std::size_t none = m_Lines.size();
        for (const TVariable &variable : m_Program.variables) {
            // A static variable in a header exists once for each source file that includes the header, so it
            // is listed under the source file, not under the header.
            const int shownIn = variable.IsStatic() ? 0 : variable.position.file;
            if (shownIn != file || variable.name.empty() || variable.owner) continue;
            if (variable.address ? variable.isUsed : variable.isDefined) Variable(variable);
        }
        if (m_Lines.size() == none) m_Lines.pop_back();
    }

    // Lists the variables of a function. If a variable in a block has the same name as another variable, the
    // block is listed separately, as another entry of the same function.
    void Locals(const TFunction &function) {
        std::map<std::string, std::vector<const TVariable *>> blocks = {{function.label, {}}};
        for (const TVariable *variable : LocalsOf(m_Program, function)) {
            const bool isApart = variable->block && !variable->block->label.empty();
            blocks[isApart ? variable->block->label : function.label].push_back(variable);
        }
        for (const auto &[label, variables] : blocks) {
            m_Lines.push_back("@" + function.name + " <" + label + "> <" + EndOf(label) + "-1> {");
            for (const TVariable *variable : variables)
                Variable(*variable);
            m_Lines.push_back("}");
        }
    }

    std::string AddressOf(const TVariable &variable) const {
        const bool isBit = variable.type->kind == TType::Bit;
        if (variable.address) {
            const bool isMoved = !m_Program.isBanked && *variable.address >= SecondBank;
            return Format("@%d", *variable.address - (isMoved ? FirstOfBank : 0)) +
                   (isBit ? Format(".%d", variable.bit) : "") +
                   (variable.memory == TVariable::RPlane ? ":RPLANE" : ":FPLANE");
        }
        if (variable.memory != TVariable::Rom) return "<" + variable.label + (isBit ? ">.0" : ">");
        // For a constant, the table contains the address minus 1, because the debugger adds 1 to the
        // addresses of constants. Without ":PROM", the debugger expects pointers and local variables in the
        // RAM.
        const bool isUnexpected = variable.owner || variable.type->kind == TType::Pointer;
        return "<" + variable.label + (isUnexpected ? "-1>:PROM" : "-1>");
    }

    void Variable(const TVariable &variable) {
        const TShownType shown = ShownType(variable);
        const bool isStatic = variable.IsStatic() && !variable.address;
        m_Variable = m_Lines.size();
        m_Lines.push_back(variable.name + (isStatic ? " static " : " ") + TypeText(shown) +
                          Format(" %d ", variable.type->Size()) + AddressOf(variable) +
                          (shown.Structure() ? " 0 {" : ""));
        if (shown.Structure()) Members(*shown.Structure());
    }

    // Lists the members of a structure. The bits of consecutive bit fields are numbered from the first byte
    // of the first field.
    //
    // If a member is a structure or points to a structure, the members of that structure follow, except in
    // these cases:
    // - They would be nested too deeply.
    // - They are being listed already, because a structure can contain a pointer to itself.
    // - The member is a pointer, and the variable already has ManyLines lines. Without this limit, structures
    //   that all point to each other would fill the table.
    void Members(const TStructure &structure) {
        m_Open.push_back(&structure);
        int run = -1;
        for (const TMember &member : structure.members) {
            const TShownType shown = ShownType(*member.type);
            const std::string line = member.name + " " + TypeText(shown) + " ";
            if (member.width > 0) {
                if (run < 0 || structure.isUnion) run = member.offset;
                const int low = 8 * (member.offset - run) + member.bit;
                m_Lines.push_back(line + Format("%d %X:%d~%d", (member.width + 7) / 8,
                                                static_cast<unsigned>(run), low, low + member.width - 1));
                continue;
            }
            run = -1;
            const TStructure *inner = shown.Structure();
            const bool opens = inner && (shown.pointers.empty() || m_Lines.size() - m_Variable < ManyLines) &&
                               m_Open.size() < DeepestLevel &&
                               !std::count(m_Open.begin(), m_Open.end(), inner);
            m_Lines.push_back(line +
                              Format("%d %X", member.type->Size(), static_cast<unsigned>(member.offset)) +
                              (opens ? Format(" %zu {", m_Open.size()) : ""));
            if (opens) Members(*inner);
        }
        m_Open.pop_back();
        m_Lines.push_back("}");
    }

    const TProgram &m_Program;
    const std::vector<std::string> &m_Files;
    std::vector<std::string> m_Lines;
    std::size_t m_Variable = 0; // the first line of the current variable
    std::vector<const TStructure *> m_Open;
};

} // namespace

// The debugger shows this type in place of pointers to the ROM that the table does not support.
static const TType Address{TType::Integer, 2};

TShownType ShownType(const TType &type, bool isInRom) {
    TShownType shown{isInRom};
    for (const TType *array = &type; array->kind == TType::Array; array = array->of)
        shown.counts += Format("[%d]", array->count);
    for (shown.word = &type.Element(); shown.word->kind == TType::Pointer;
         shown.word = &shown.word->of->Element()) {
        if (shown.word->of->IsInRom() && !shown.pointers.empty()) {
            shown.word = &Address;
            break;
        }
        shown.isConst |= shown.word->of->IsInRom();
        shown.pointers += '*';
    }
    return shown;
}

TShownType ShownType(const TVariable &variable) {
    const bool isInRom = variable.memory == TVariable::Rom;
    TShownType shown = ShownType(*variable.type, isInRom);
    if (!isInRom && shown.isConst && !shown.counts.empty()) shown = {false, shown.counts, {}, &Address};
    return shown;
}

std::vector<std::string> VariableTable(const TProgram &program, const std::vector<std::string> &files) {
    return TTable(program, files).Lines();
}

} // namespace fenncc
