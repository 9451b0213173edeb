#include "sample/toolchain/c/VariableTable.h"

#include <algorithm>

#include "tools/common/Text.h"

namespace fenncc {

namespace {

constexpr std::size_t DeepestLevel = 9;
constexpr std::size_t ManyLines = 1000; // of a variable: more are of no use to anybody
// The table counts the bytes of the second RAM bank from that bank's first own address on.
constexpr int SecondBank = 0x80, FirstOfBank = 0x20;

std::string WordOf(const TType &type) {
    if (type.kind == TType::Structure) return type.structure->isUnion ? "union" : "struct";
    if (type.kind != TType::Integer) return type.kind == TType::Bit ? "bit" : "void";
    const char *const words[][2] = {{"BYTE", "char"}, {"UINT", "int"}, {"ULONG", "long"}};
    return words[type.bytes / 2][type.isSigned];
}

// "int[2][3]", "char*", "const char*" into the ROM, "struct[4]*" for an array of pointers.
std::string TypeText(const TType &type, bool isInRom = false) {
    std::string counts, marks;
    for (const TType *array = &type; array->kind == TType::Array; array = array->of)
        counts += Format("[%d]", array->count);
    const TType *element = &type.Element();
    isInRom |= element->kind == TType::Pointer && element->of->IsInRom();
    for (; element->kind == TType::Pointer; element = &element->of->Element())
        marks += "*";
    return (isInRom ? "const " : "") + WordOf(*element) + counts + marks;
}

// The structure whose members the debugger shows below a variable, also behind one pointer.
const TStructure *StructureOf(const TType &type) {
    const TType &element = type.Element();
    return element.kind == TType::Pointer ? element.of->structure : element.structure;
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
            // Each source that includes a static variable's header has one of its own.
            const int shownIn = variable.IsStatic() ? 0 : variable.position.file;
            if (shownIn != file || variable.name.empty() || variable.owner) continue;
            if (variable.address && variable.isUsed)
                Register(variable);
            else if (variable.isDefined)
                Variable(variable);
        }
        if (m_Lines.size() == none) m_Lines.pop_back();
    }

    // The line of the function comes again for a block whose variables share names with others.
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

    void Register(const TVariable &variable) {
        const bool isMoved = !m_Program.isBanked && *variable.address >= SecondBank;
        const int address = *variable.address - (isMoved ? FirstOfBank : 0);
        const std::string bit = variable.type->kind == TType::Bit ? Format(".%d", variable.bit) : "";
        m_Lines.push_back(variable.name + " " + TypeText(*variable.type) +
                          Format(" %d @%d", variable.type->Size(), address) + bit +
                          (variable.place == TVariable::RPlane ? ":RPLANE" : ":FPLANE"));
    }

    // The table names the word before a constant, and takes every array with "const" for one.
    void Variable(const TVariable &variable) {
        const TType &type = *variable.type;
        const bool isRom = variable.place == TVariable::Rom;
        std::string typeText = TypeText(type, isRom);
        if (!isRom && type.kind == TType::Array && typeText.starts_with("const"))
            typeText = Format("UINT[%d]", type.Size() / 2);
        if (variable.IsStatic()) typeText = "static " + typeText;
        const std::string line = variable.name + " " + typeText + Format(" %d <", type.Size()) +
                                 variable.label + (isRom ? "-1>" : ">") +
                                 (isRom && variable.owner ? ":PROM" : "") +
                                 (type.kind == TType::Bit ? ".0" : "");
        const TStructure *structure = StructureOf(type);
        m_Variable = m_Lines.size();
        m_Lines.push_back(line + (structure ? " 0 {" : ""));
        if (structure) Members(*structure);
    }

    // Bit fields count their bits from the first byte of a run of them. A structure that points to itself,
    // directly or through others, is opened once. Structures that all point to each other have countless
    // paths: in a long variable pointers stay closed.
    void Members(const TStructure &structure) {
        m_Open.push_back(&structure);
        int run = -1;
        for (const TMember &member : structure.members) {
            const std::string line = member.name + " " + TypeText(*member.type) + " ";
            if (member.width > 0) {
                if (run < 0 || structure.isUnion) run = member.offset;
                const int low = 8 * (member.offset - run) + member.bit;
                m_Lines.push_back(line + Format("%d %X:%d~%d", (member.width + 7) / 8,
                                                static_cast<unsigned>(run), low, low + member.width - 1));
                continue;
            }
            run = -1;
            const TStructure *inner = StructureOf(*member.type);
            const bool isPointer = member.type->Element().kind == TType::Pointer;
            const bool opens = inner && (!isPointer || m_Lines.size() - m_Variable < ManyLines) &&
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
    std::size_t m_Variable = 0; // the line at which it begins
    std::vector<const TStructure *> m_Open;
};

} // namespace

std::vector<std::string> VariableTable(const TProgram &program, const std::vector<std::string> &files) {
    return TTable(program, files).Lines();
}

} // namespace fenncc
