#include "symbridge/HiTech2Zent.h"
#include "tools/common/Files.h"
#include "tools/common/Numbers.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

namespace {

// A column of digits and the letters a to f reads as a number, also an empty one; in base 10 up to the first
// letter.
std::optional<std::uint32_t> IsHexText(const std::string &text, int base) {
    auto isHex = [](char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f'); };
    const std::string lower = Lowered(text);
    if (!std::all_of(lower.begin(), lower.end(), isHex)) return {};
    return static_cast<std::uint32_t>(std::min(std::strtoull(lower.c_str(), nullptr, base), 0xFFFFFFFFull));
}

using TPieces = CAutoBuffer<std::string>;

bool IsAddressed(const TPieces &t) { return IsHexText(t.GetAt(1), 16) && IsHexText(t.GetAt(2), 16); }

// The addresses of a listing line "number address word word word mnemonic ...". A program word begins with a
// digit, which tells it from a mnemonic such as decf.
CPcCounterInfo CodeOf(const TPieces &t, int fileIndex, std::uint32_t line) {
    auto isWord = [](const std::string &piece) {
        return !piece.empty() && piece[0] >= '0' && piece[0] <= '9' && IsHexText(piece, 16);
    };
    const std::uint32_t first = *IsHexText(t.GetAt(1), 16);
    const std::uint32_t more = !isWord(t.GetAt(3)) ? 0 : !isWord(t.GetAt(4)) ? 1 : 2;
    return {fileIndex, line, first, std::max(first, first + more)};
}

// Lines count from 1; a listing marks code of no line with 0.
void Store(CScdInfo &entry, const CPcCounterInfo &record) {
    if (record.m_FileIndex >= 0 && record.m_Line > 0) entry.m_Counters.Add(record);
}

int FileIndex(const CScdInfo &entry, const std::string &name) {
    auto isNamed = [&](const std::string &path) { return FileNameOf(path) == name; };
    const auto found = std::find_if(entry.m_Files.begin(), entry.m_Files.end(), isNamed);
    return found == entry.m_Files.end() ? -1 : static_cast<int>(found - entry.m_Files.begin());
}

// Reads a compiled module's listing, in which the C source stands as comments between the code.
class TLstReader {
public:
    TLstReader(CHiTech2Zent &converter, const std::string &path) : m_Converter(converter), m_Path(path) {}

    // False when a line marker holds no number.
    bool ReadLine(const std::string &line, std::uint32_t position) {
        const TPieces t = SplitText(line, " ");
        const bool isRemark = t.GetAt(1) == ";;";
        const bool isSource = t.GetAt(1).starts_with(';') && t.GetAt(1).ends_with(':'); // ";main.c:"
        ChooseSource(t, !isSource && Contains(line, "in file"));
        if (t.GetCount() == 6 && isRemark && Contains(t.GetAt(2), "******") && t.GetAt(3) == "function") {
            BeginFunction(t.GetAt(4).substr(1));
        } else if (m_Function == TFunction::WithoutSource) {
            if (t.GetCount() >= 3 && IsHexText(t.GetAt(0), 10) && IsAddressed(t))
                Store(*m_Entry, CodeOf(t, 0, position));
            if (Contains(t.GetAt(2), "__end_of")) m_Function = TFunction::None;
        } else if (m_Function == TFunction::WithSource && isSource) {
            if (t.GetAt(1) == ";" + m_SourceKey + ":") ReadSourceRemark(t.GetAt(2));
        } else if (m_Entry && Contains(line, "in file") && Contains(line, m_SourceKey)) {
            if (auto number = IsHexText(t.GetAt(2), 10)) m_LastLine = *number;
            BeginSourceLine(m_LastLine);
        } else if (t.GetCount() == 7 && isRemark && t.GetAt(3) == "function" && t.GetAt(5) == "ends") {
            m_Function = TFunction::None;
        } else if (m_PositionKnown) {
            return ReadCode(t);
        }
        return true;
    }

private:
    enum class TFunction { None, WithSource, WithoutSource };

    void BeginFunction(const std::string &name) {
        EndSourceLine();
        m_FunctionName = name;
        m_Sources = m_Converter.m_FuncFileMap[name];
        m_Function = m_Sources.empty() ? TFunction::WithoutSource : TFunction::WithSource;
        UseSource(m_Sources.empty() ? FileNameOf(m_Path) : m_Sources[0]);
    }

    // Static functions of several sources may have one name: the first remark tells whose this one is.
    void ChooseSource(const TPieces &t, bool endsInFile) {
        for (const std::string &source : m_Sources)
            if (t.GetAt(1) == ";" + source + ":" || (endsInFile && t.GetAt(t.GetCount() - 1) == source)) {
                UseSource(source);
                return m_Sources.clear();
            }
    }

    void UseSource(const std::string &name) {
        const bool hasSource = m_Function == TFunction::WithSource;
        m_SourceKey = name;
        m_Entry = &m_Converter.m_ScdMap[m_SourceKey];
        if (m_Entry->m_Files.GetCount() > 0) return;
        m_Entry->m_Name = m_SourceKey;
        m_Entry->m_Files.Add(hasSource ? m_Converter.FindSrcPath(m_SourceKey) : m_Path);
        m_Entry->m_IsLstFile = !hasSource;
    }

    void ReadSourceRemark(const std::string &number) { // "12:"
        if (!number.ends_with(':')) return;
        const auto line = IsHexText(number.substr(0, number.size() - 1), 10);
        if (!line) return;
        m_LastLine = *line;
        BeginSourceLine(m_LastLine);
        m_PositionKnown = true;
    }

    bool ReadCode(const TPieces &t) {
        if (t.GetCount() >= 4 && IsAddressed(t)) AddCode(CodeOf(t, m_Open.m_FileIndex, m_Open.m_Line));
        const std::string word = t.GetAt(1);
        if (Contains(word, ";;")) return true;
        if (const auto marker = word.find("line"); marker != word.npos) {
            const std::string text = word.substr(std::min(marker + 5, word.size()));
            if (!m_HasRange || text == "0") return true;
            const auto line = ReadNumber(text);
            if (!line || *line < 0) return false;
            BeginSourceLine(static_cast<std::uint32_t>(*line));
            return true;
        }
        if (IsHexText(word, 16) && t.GetAt(2).starts_with("__end_of_" + m_FunctionName + ":"))
            EndSourceLine(); // a tab may follow
        return true;
    }

    void AddCode(const CPcCounterInfo &code) {
        if (m_HasRange && code.m_FirstAddr >= m_Open.m_FirstAddr) {
            m_Open.m_LastAddr = code.m_LastAddr;
            return;
        }
        if (m_HasRange) Store(*m_Entry, m_Open); // the line goes on further down in memory
        m_Open = code;
        m_HasRange = true;
    }

    void BeginSourceLine(std::uint32_t line) {
        EndSourceLine();
        m_Open = {FileIndex(*m_Entry, m_SourceKey), line, 0, 0};
    }

    void EndSourceLine() {
        if (m_HasRange) Store(*m_Entry, m_Open);
        m_Open = {};
        m_HasRange = false;
    }

    CHiTech2Zent &m_Converter;
    const std::string &m_Path;
    TFunction m_Function = TFunction::None;
    std::string m_FunctionName;
    std::vector<std::string> m_Sources; // that have a function of that name, until one is chosen
    std::string m_SourceKey; // file name of the function's source, or of the listing when it has none
    CScdInfo *m_Entry = nullptr;
    CPcCounterInfo m_Open; // the source line whose code is being read
    bool m_HasRange = false;
    bool m_PositionKnown = false;
    std::uint32_t m_LastLine = 0;
};

} // namespace

bool CHiTech2Zent::ReadLstFile(const std::string &path) {
    std::vector<std::string> lines;
    if (!ReadLines(path, lines)) return false;

    TLstReader reader(*this, path);
    for (std::uint32_t position = 1; position <= lines.size(); ++position)
        if (!reader.ReadLine(lines[position - 1], position)) {
            m_Errors.push_back(path + "(" + std::to_string(position) + "): a line marker without a number");
            return false;
        }
    return true;
}

// The start-up code has no C source: its records hold the line numbers that the listing prints. The file
// named by SYMBRIDGE_TRACE receives the pieces of every line.
bool CHiTech2Zent::ReadStartupLstFile(const std::string &path) {
    std::vector<std::string> lines;
    if (!ReadLines(path, lines)) return false;

    const std::string stored = Lowered(path);
    CScdInfo &entry = m_ScdMap[FileNameOf(stored)];
    entry = {};
    entry.m_Name = FileNameOf(stored);
    entry.m_Files.Add(stored);

    std::string trace;
    for (const std::string &line : lines) {
        const TPieces t = SplitText(line, " ");
        if (t.GetCount() < 3) continue;
        const auto number = IsHexText(t.GetAt(0), 10);
        if (number && IsAddressed(t)) Store(entry, CodeOf(t, 0, *number));
        for (const std::string &piece : t)
            trace += "(" + piece + ")";
        trace += '\n';
    }
    const char *tracePath = std::getenv("SYMBRIDGE_TRACE");
    if (tracePath && !WriteWholeFile(tracePath, trace)) m_Errors.push_back("cannot write the trace");
    return true;
}
