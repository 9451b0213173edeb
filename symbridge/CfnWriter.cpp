#include "symbridge/HiTech2Zent.h"
#include "tools/common/Files.h"
#include "tools/common/Text.h"

#include <algorithm>
#include <set>

namespace {

// Limits of the program that reads the table: how deeply structures may be nested, and how long names and
// types may be.
constexpr std::size_t LevelLimit = 9;
constexpr std::size_t NameLimit = 127;
constexpr std::size_t SingleWordLimit = 31; // for a type that is one word, such as "BYTE"
constexpr std::size_t WordLimit = 19;       // for each word of a longer type, such as "unsigned long"

// After this many lines for one variable, a pointer to a structure is written without the members of the
// structure.
constexpr int PointerLineLimit = 1000;

// Returns the text that follows the type in the table, such as "[4]*" for an array of pointers.
std::string TypeSuffix(const CParamInfo &info) {
    return info.m_Dimensions + std::string(static_cast<std::size_t>(info.m_PtrDepth), '*');
}

std::string WithoutConst(const std::string &type) {
    return type.starts_with("const ") ? type.substr(6) : type;
}

std::string VariableType(const CParamInfo &info) {
    std::string type = info.m_Type;
    if (WithoutConst(type).empty()) type += "void";
    return type + TypeSuffix(info);
}

// Returns "const " for members that point to constant data. Other members do not need it, because the "const"
// of the whole structure applies to them.
std::string MemberConst(const CParamInfo &info) { return info.m_IsConst && info.m_PtrDepth ? "const " : ""; }
std::string MemberType(const CParamInfo &info) {
    const std::string type = WithoutConst(info.m_Type);
    return MemberConst(info) + (type.empty() ? "void" : type) + TypeSuffix(info);
}

// Returns true if the variable itself is constant. For a pointer that is not in an array, "const" only
// describes the data that it points to. Despite its name, m_InFPlane is also true for constants: it only
// means that the variable is global and not in the section "CODE".
bool IsConstant(const CParamInfo &info) {
    return info.m_IsConst && info.m_InFPlane && (!info.m_PtrDepth || !info.m_Dimensions.empty());
}
// Returns the address for the table. For a constant, this is the address minus 1, because the debugger adds 1
// to the addresses of constants.
int TableAddress(const CParamInfo &info) {
    return IsConstant(info) ? std::max(info.m_Addr - 1, 0) : info.m_Addr;
}

std::string AddressField(const CParamInfo &info) {
    const int address = info.m_Addr;
    const char *plane = info.m_InFPlane ? ":FPLANE" : "";
    if (info.m_Type == "bit") return Format("@%d.%d%s", address / 8, address % 8, plane);
    const bool isHex = !info.m_InFPlane || IsConstant(info);
    return isHex ? Format("%X", TableAddress(info)) : Format("@%d:FPLANE", address);
}

std::string BitRange(const CParamInfo &member) {
    const long last = long(member.m_BitPos) + std::max(member.m_BitWidth, 1) - 1;
    return Format("%X:%d~%ld", member.m_Addr, member.m_BitPos, last);
}

// Returns false for names and types that the reader of the table would misunderstand. They only occur in
// damaged input files.
bool IsReadable(const std::string &name, const std::string &type) {
    auto isVisible = [](char c) { return static_cast<unsigned char>(c) > ' '; };
    if (name.empty() || name.size() > NameLimit || !std::all_of(name.begin(), name.end(), isVisible))
        return false;
    if (Contains("*@}", name.substr(0, 1)) || Contains(name, "BITATBANK1SIZE")) return false;
    const auto words = SplitText(type, " ");
    const std::size_t limit = words.GetCount() == 1 ? SingleWordLimit : WordLimit;
    return std::all_of(words.begin(), words.end(), [&](const auto &word) { return word.size() <= limit; });
}

class TCfnText {
public:
    explicit TCfnText(const CHiTech2Zent &converter) : m_Converter(converter) {
        for (const CGlobalFile &file : converter.m_GlobalFiles) {
            m_File = &file;
            for (const auto &[symbol, variable] : file.m_Vars)
                FindShortPointers(variable);
        }
        for (const CAutoFile &file : converter.m_AutoFiles) {
            m_File = TypesOf(file);
            for (const auto &[name, function] : file.m_Funcs)
                for (const auto &[local, variable] : function.m_Locals)
                    FindShortPointers(variable);
        }
    }

    void AddGlobals(const CGlobalFile &file) {
        m_File = &file;
        m_Text += "*GLOBAL_FILE:" + m_Converter.FindSrcPath(file.m_Name) + "\n";
        for (const auto &[symbol, variable] : file.m_Vars)
            if (variable.m_IsStruct && variable.m_Addr >= 0) AddStructVariable(variable);
        for (const auto &[symbol, variable] : file.m_Vars)
            if (!variable.m_IsStruct && variable.m_Addr >= 0)
                AddLine(variable.m_Name, VariableType(variable),
                        variable.m_Type == "bit" ? 1 : variable.m_Size, AddressField(variable));
    }

    void AddFunctions(const CAutoFile &file) {
        m_File = TypesOf(file);
        m_Text += "*AUTO_FILE:" + m_Converter.FindSrcPath(file.m_Name) + "\n";
        for (const auto &[name, function] : file.m_Funcs) {
            if (!CanAdd(name, "")) continue;
            m_Text += Format("@%s %X %X {\n", name.c_str(), function.m_StartAddr, function.m_EndAddr);
            for (const auto &[local, variable] : function.m_Locals)
                if (variable.m_IsStruct)
                    AddStructVariable(variable);
                else
                    AddLine(local, VariableType(variable), variable.m_Size, Format("%X", variable.m_Addr));
            m_Text += "}\n";
        }
    }

    std::string m_Text;
    std::vector<std::string> m_OmittedNames; // names that the table cannot contain

private:
    bool CanAdd(const std::string &name, const std::string &type) {
        if (IsReadable(name, type)) return true;
        m_OmittedNames.push_back(name);
        return false;
    }

    bool AddLine(const std::string &name, const std::string &type, int size, const std::string &rest) {
        if (!CanAdd(name, type)) return false;
        ++m_LineCount;
        m_Text +=
            std::string(m_OpenStructs.size(), '\t') + name + " " + type + Format(" %d ", size) + rest + "\n";
        return true;
    }

    const CGlobalFile *TypesOf(const CAutoFile &file) const {
        const CAutoBuffer<CGlobalFile> &files = m_Converter.m_GlobalFiles;
        const auto types = std::ranges::find(files, file.m_Name, &CGlobalFile::m_Name);
        return types == files.end() ? nullptr : &*types;
    }

    const CStructInfo &StructOf(const CParamInfo &info) const {
        return *m_Converter.FindStruct(WithoutConst(info.m_Type), m_File);
    }

    // Checks whether the pointers in the variable's structure have only one byte. The compiler's list of
    // structures shows two bytes for each pointer, but the size of the variable is right.
    void FindShortPointers(const CParamInfo &variable) {
        if (!variable.m_IsStruct || variable.m_PtrDepth) return;
        const CStructInfo &structure = StructOf(variable);
        const int size = variable.ElementSize();
        if (size != structure.m_Size && size == ShortSize(structure)) UseShortPointers(structure);
    }

    void UseShortPointers(const CStructInfo &structure) {
        if (!m_WithShortPointers.insert(LayoutOf(structure)).second) return;
        for (const CParamInfo &member : structure.m_Members)
            if (member.m_IsStruct && !member.m_PtrDepth) UseShortPointers(StructOf(member));
    }

    // Returns a hash that is the same for all copies of a structure. Each source file that includes a header
    // has its own copies of the structures in it, such as "S3" and "S17".
    std::size_t LayoutOf(const CStructInfo &structure) {
        const auto [hash, isNew] = m_Layouts.try_emplace(&structure, 0);
        if (!isNew) return hash->second; // also prevents endless recursion if a structure contains itself
        std::string layout = structure.m_Kind + Format(" %d", structure.m_Size);
        for (const CParamInfo &member : structure.m_Members) {
            const std::string &type = member.m_TypeCode;
            layout += " " + type.substr(0, type.find_last_not_of("0123456789") + 1) + " " + member.m_Name +
                      Format(" %d %d", member.m_Addr, member.m_Size);
            if (member.m_IsStruct && !member.m_PtrDepth) layout += Format(" %zu", LayoutOf(StructOf(member)));
        }
        return hash->second = std::hash<std::string>()(layout);
    }

    // These functions calculate the size of a structure or member, and the offset of a member, for pointers
    // of one byte. The results are never larger than the sizes and offsets in the compiler's list.
    int ShortSize(const CStructInfo &structure) {
        const auto [size, isNew] = m_ShortSizes.try_emplace(&structure, structure.m_Size);
        if (!isNew) return size->second; // also prevents endless recursion if a structure contains itself
        int largest = 0;
        for (const CParamInfo &member : structure.m_Members)
            largest = std::max(largest, ShortSize(member));
        return size->second = structure.m_Kind == "union" ? std::min(largest, structure.m_Size)
                                                          : ShortOffset(structure, structure.m_Size);
    }
    int ShortSize(const CParamInfo &member) {
        if (member.m_PtrDepth) // pointers to constants need two bytes
            return member.m_IsConst ? member.m_Size : member.m_Size / 2;
        const int size = member.m_IsStruct ? StructOf(member).m_Size : 0;
        if (size == 0 || size != member.ElementSize()) return member.m_Size;
        return member.m_Size / size * ShortSize(StructOf(member));
    }
    int ShortOffset(const CStructInfo &structure, int offset) {
        int result = offset;
        for (const CParamInfo &member : structure.m_Members)
            if (member.m_Addr < offset) result = std::max(result - member.m_Size + ShortSize(member), 0);
        return result;
    }

    void AddStructVariable(const CParamInfo &variable) {
        const CStructInfo &structure = StructOf(variable);
        const std::string kind = (variable.m_IsConst ? "const " : "") + structure.m_Kind;
        m_LineCount = 0;
        if (AddLine(variable.m_Name, kind + TypeSuffix(variable), variable.m_Size,
                    Format("%X 0 {", TableAddress(variable))))
            AddMembers(structure);
    }

    void AddMembers(const CStructInfo &structure) {
        m_OpenStructs.push_back(&structure);
        const bool hasShortPointers = m_WithShortPointers.contains(LayoutOf(structure));
        for (CParamInfo member : structure.m_Members) {
            if (hasShortPointers) {
                member.m_Addr = ShortOffset(structure, member.m_Addr);
                member.m_Size = ShortSize(member);
            }
            if (member.m_IsBitField)
                AddLine(member.m_Name, MemberType(member), member.m_Size, BitRange(member));
            else if (member.m_IsStruct)
                AddNested(member);
            else
                AddLine(member.m_Name, MemberType(member), member.m_Size, Format("%X", member.m_Addr));
        }
        m_Text += std::string(m_OpenStructs.size(), '\t') + "}\n";
        m_OpenStructs.pop_back();
    }

    // Adds a member that is a structure or points to a structure, followed by the members of this structure.
    // The members of the structure are left out in these cases:
    // - They would be nested too deeply.
    // - They are being added already, because a structure can contain a pointer to itself.
    // - The member is a pointer, and the variable already has PointerLineLimit lines. Without this limit,
    //   structures that all point to each other would fill the table.
    void AddNested(const CParamInfo &member) {
        const CStructInfo &structure = StructOf(member);
        const std::string name = member.m_Name == "." ? structure.m_Name : member.m_Name;
        const std::string type = MemberConst(member) + structure.m_Kind + TypeSuffix(member);
        const auto level = m_OpenStructs.size();
        const bool opens =
            level < LevelLimit && (!member.m_PtrDepth || m_LineCount < PointerLineLimit) &&
            std::find(m_OpenStructs.begin(), m_OpenStructs.end(), &structure) == m_OpenStructs.end();
        const std::string rest = Format("%X", member.m_Addr) + (opens ? Format(" %zu {", level) : "");
        if (AddLine(name, type, member.m_Size, rest) && opens) AddMembers(structure);
    }

    const CHiTech2Zent &m_Converter;
    const CGlobalFile *m_File = nullptr;
    int m_LineCount = 0;                            // lines of the current variable
    std::vector<const CStructInfo *> m_OpenStructs; // the structures whose members are being added
    std::map<const CStructInfo *, int> m_ShortSizes;
    std::map<const CStructInfo *, std::size_t> m_Layouts;
    std::set<std::size_t> m_WithShortPointers; // LayoutOf() of the structures with one-byte pointers
};

} // namespace

void CHiTech2Zent::WriteCfnFile(const std::string &path) {
    if (path.empty()) return;
    TCfnText table(*this);
    for (const CGlobalFile &file : m_GlobalFiles)
        table.AddGlobals(file);
    for (const CAutoFile &file : m_AutoFiles)
        table.AddFunctions(file);
    for (const std::string &name : table.m_OmittedNames)
        m_Errors.push_back(
            "\"" + name +
            "\" was left out of the variable table, because its name or type is invalid or too long");
    if (!WriteWholeFile(path, table.m_Text)) m_Errors.push_back("cannot write \"" + path + "\"");
}
