#include "symbridge/HiTech2Zent.h"
#include "tools/common/Numbers.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

#include <algorithm>

namespace {

template <class File> File &FileNamed(CAutoBuffer<File> &files, const std::string &name) {
    auto found = std::find_if(files.begin(), files.end(), [&](const File &f) { return f.m_Name == name; });
    if (found != files.end()) return *found;
    File file;
    file.m_Name = name;
    files.Add(file);
    return *(files.end() - 1);
}

// Returns a size, offset or bit number. These are never negative, so damaged numbers are replaced by 0.
int ReadUnsigned(const std::string &text) { return std::max(ReadLeadingNumber(text), 0); }

// Reads the .sdb file. It names each source file, followed by the definitions of its types, variables and
// functions, one per line. The parameters and automatic variables of a function follow it in braces. Only
// structures with bit-fields have several lines.
class TSdbReader {
public:
    explicit TSdbReader(CHiTech2Zent &converter) : m_Converter(converter) {}

    void ReadLine(const std::string &line, const std::string &next) {
        if (line.starts_with('"') && !m_StructOpen) return OpenSource(line);

        m_Tokens.Clear();
        if (m_StructOpen || line.starts_with("[s") || line.starts_with("[u") || line.starts_with("[v") ||
            line.starts_with("}"))
            m_Tokens = SplitText(line, " ");
        if (m_InFunction)
            ReadLocalLine();
        else
            ReadDefinition(next, SelectSourceFile());
    }

    bool IsInsideDefinition() const { return m_InFunction || m_StructOpen; }

private:
    std::string T(std::size_t index) const { return m_Tokens.GetAt(index); }

    void OpenSource(const std::string &line) {
        const auto blank = line.find(' ');
        if (blank == line.npos || blank + 1 == line.size()) return;
        m_CurSrcFile = line.substr(blank + 1);
        m_InFunction = false;
    }

    // Selects the records to which the definitions of the current source file are added. Returns false if
    // this file is not converted.
    bool SelectSourceFile() {
        if (m_CurSrcFile.empty() || m_Converter.FindSrcPath(m_CurSrcFile).empty()) return false;
        m_CurGlobalFile = &FileNamed(m_Converter.m_GlobalFiles, FileNameOf(m_CurSrcFile));
        m_CurAutoFile = &FileNamed(m_Converter.m_AutoFiles, FileNameOf(m_CurSrcFile));
        return true;
    }

    // Reads the structures of all files, because the converted source files may use them, but only the
    // variables and functions of converted source files.
    void ReadDefinition(const std::string &next, bool isConverted) {
        m_CurStructs = isConverted ? &m_CurGlobalFile->m_Structs : &m_Converter.m_OtherStructs;
        if (m_StructOpen)
            ReadMembers(0);
        else if (T(0) == "[s" || T(0) == "[u")
            BeginStruct();
        else if (isConverted && T(0) == "[v")
            ReadSymbol(T(1), next);
    }

    void BeginStruct() {
        m_CurStruct = {};
        m_CurStruct.m_Name = T(1);
        m_CurStruct.m_Kind = T(0) == "[s" ? "struct" : "union";
        m_CurStruct.m_Size = ReadUnsigned(T(3));
        m_StructOpen = true;
        ReadMembers(4);
    }

    // Each member has five words, and a bit-field has a sixth one: its width and first bit, such as "3:0".
    void ReadMembers(std::size_t i) {
        while (i < m_Tokens.GetCount() && T(i) != "]") {
            CParamInfo member;
            member.m_TypeCode = T(i);
            member.m_Name = T(i + 2);
            member.m_Size = ReadUnsigned(T(i + 3));
            member.m_Addr = ReadUnsigned(T(i + 4));
            const auto bits = SplitText(T(i + 5), ":");
            member.m_IsBitField = bits.GetCount() == 2;
            if (member.m_IsBitField) {
                member.m_BitWidth = ReadUnsigned(bits.GetAt(0));
                member.m_BitPos = ReadUnsigned(bits.GetAt(1));
            }
            m_CurStruct.m_Members.Add(member);
            i += member.m_IsBitField ? 6 : 5;
        }
        if (i >= m_Tokens.GetCount()) return; // the structure continues on the next line
        (*m_CurStructs)[m_CurStruct.m_Name] = m_CurStruct;
        m_StructOpen = false;
    }

    void ReadSymbol(const std::string &symbol, const std::string &next) {
        const std::string code = T(2).substr(std::min<std::size_t>(1, T(2).size()));
        const bool isFunction =
            code.starts_with('(') || (code.starts_with('I') && !m_Converter.FindStruct(code));
        const std::string name = FunctionOfSymbol(symbol);
        if (!isFunction) {
            if (const auto at = symbol.find('@'); at != symbol.npos || symbol.starts_with('_'))
                m_CurGlobalFile->m_Vars[symbol] = Variable(at == symbol.npos ? name : symbol.substr(at + 1));
        } else if (!name.empty() && next.starts_with('{')) { // otherwise, the function is only declared
            m_CurAutoFile->m_Funcs[name] = {};
            m_CurAutoFile->m_Funcs[name].m_Name = name;
            m_InFunction = true;
        }
    }

    void ReadLocalLine() {
        if (T(0) == "}") m_InFunction = false;
        if (T(0) != "[v") return;
        const auto names = SplitText(T(1), "@"); // function, variable
        auto &locals = m_CurAutoFile->m_Funcs[names.GetAt(0)].m_Locals;
        CParamInfo &local = locals[names.GetAt(1)];
        // A parameter that is passed in the register W is listed a second time, with "wreg". This second line
        // does not count as another variable.
        const int count = local.m_BlockCount + (T(6) != "wreg");
        local = Variable(names.GetAt(1));
        local.m_BlockCount = count;
    }

    CParamInfo Variable(const std::string &name) const {
        CParamInfo variable;
        variable.m_Name = name;
        variable.m_TypeCode = T(2);
        variable.m_Size = ReadUnsigned(T(5));
        return variable;
    }

    CHiTech2Zent &m_Converter;
    CAutoBuffer<std::string> m_Tokens;
    std::string m_CurSrcFile;
    CStructInfo m_CurStruct;
    std::map<std::string, CStructInfo> *m_CurStructs = nullptr;
    CGlobalFile *m_CurGlobalFile = nullptr;
    CAutoFile *m_CurAutoFile = nullptr;
    bool m_InFunction = false;
    bool m_StructOpen = false;
};

} // namespace

bool CHiTech2Zent::ReadSdbFile(const std::string &path) {
    std::vector<std::string> lines;
    if (!ReadLines(path, lines)) return false;

    TSdbReader reader(*this);
    for (std::size_t i = 0; i < lines.size(); ++i)
        reader.ReadLine(lines[i], i + 1 < lines.size() ? lines[i + 1] : "");
    if (reader.IsInsideDefinition())
        m_Errors.push_back(path + " is incomplete: it ends in the middle of a definition");

    // Types are resolved last, because a structure may point to itself or to a structure that
    // is defined later.
    auto resolveMembers = [&](std::map<std::string, CStructInfo> &structures) {
        for (auto &[name, structure] : structures)
            for (CParamInfo &member : structure.m_Members)
                ResolveType(member);
    };
    resolveMembers(m_OtherStructs);
    for (CGlobalFile &file : m_GlobalFiles) {
        for (auto &[name, variable] : file.m_Vars)
            ResolveType(variable);
        resolveMembers(file.m_Structs);
    }
    for (CAutoFile &file : m_AutoFiles)
        for (auto &[name, function] : file.m_Funcs)
            for (auto &[local, variable] : function.m_Locals)
                ResolveType(variable);
    return true;
}
