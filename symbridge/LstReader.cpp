#include "symbridge/HiTech2Zent.h"
#include "tools/common/Files.h"
#include "tools/common/Numbers.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

#include <algorithm>
#include <cstdlib>

namespace {

// Returns true if a column of a listing is empty or contains only hexadecimal digits.
bool IsHexText(const std::string &text) {
    auto isHex = [](char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f'); };
    const std::string lower = Lowered(text);
    return std::all_of(lower.begin(), lower.end(), isHex);
}

// Returns the number at the beginning of a column, or 0 if there is none. With base 10, the number ends
// before the first letter.
std::uint32_t NumberInColumn(const std::string &text, int base) {
    return static_cast<std::uint32_t>(std::min(std::strtoull(text.c_str(), nullptr, base), 0xFFFFFFFFull));
}

using TPieces = CAutoBuffer<std::string>;

// Returns the addresses of a listing line, which has the form "number address word word word mnemonic ..."
// with one to three program words. A program word has 14 bits, so its first digit is 0 to 3. This
// distinguishes it from mnemonics such as "decf", which also consist of hexadecimal digits.
CPcCounterInfo AddressesOf(const TPieces &t, int fileIndex, std::uint32_t line) {
    auto isWord = [](const std::string &piece) {
        return !piece.empty() && piece[0] >= '0' && piece[0] <= '9' && IsHexText(piece);
    };
    const std::uint32_t first = NumberInColumn(t.GetAt(1), 16);
    std::uint32_t furtherWords = 0;
    while (furtherWords < 2 && isWord(t.GetAt(3 + furtherWords)))
        ++furtherWords;
    return {fileIndex, line, first, std::max(first, first + furtherWords)};
}

// In listings of the compiler's "PRO" mode, a line that continues the previous line begins with this mark.
constexpr std::string_view ContinuationMark = "      +";

// Returns true if the line has no number because it contains the rest of the previous line, in the same
// columns. Returns false if an address follows ContinuationMark after one blank, because the line is another
// instruction, and if text follows without a blank, because the line continues a remark.
bool IsContinuation(const std::string &line) {
    return line.starts_with(std::string(10, ' ')) || line.starts_with(std::string(ContinuationMark) + "  ");
}

// Returns how many program words a continuation adds to the instruction above it. Ignores continued text,
// such as the end of a long name.
std::uint32_t CountContinuedWords(const std::string &line) {
    constexpr std::size_t textColumn = 33; // where the mnemonic begins, after the program words
    const std::size_t margin = ContinuationMark.size();
    const TPieces words = SplitText(line.substr(margin, textColumn - margin), " ");
    auto isWord = [](const std::string &piece) { return piece.size() == 4 && IsHexText(piece); };
    return std::all_of(words.begin(), words.end(), isWord) ? static_cast<std::uint32_t>(words.GetCount()) : 0;
}

// Returns true if the line contains program words. Its first column is the number of the line, or "+" if the
// line before it only shows the source text of the instruction.
bool IsCode(const TPieces &t) {
    return t.GetCount() >= 3 && (t.GetAt(0) == "+" || IsHexText(t.GetAt(0))) && IsHexText(t.GetAt(1)) &&
           IsHexText(t.GetAt(2));
}

// Returns true if the line contains a file name that continues on the next line.
bool HasOpenFileName(const std::string &line) {
    constexpr std::string_view words = " in file \"";
    const auto at = line.find(words);
    return at != line.npos && line.find('"', at + words.size()) == line.npos;
}

// Adds a record to the entry. Ignores code with the line number 0, because it belongs to no source line.
void AddRecord(CScdInfo &entry, const CPcCounterInfo &record) {
    if (record.m_FileIndex >= 0 && record.m_Line > 0) entry.m_Counters.Add(record);
}

int FileIndex(const CScdInfo &entry, const std::string &name) {
    auto isNamed = [&](const std::string &path) { return FileNameOf(path) == name; };
    const auto found = std::find_if(entry.m_Files.begin(), entry.m_Files.end(), isNamed);
    return found == entry.m_Files.end() ? -1 : static_cast<int>(found - entry.m_Files.begin());
}

// Reads the listing of a program, in which the code of each function follows a remark with the function's
// name. The number of a source line is written before its code, in one or more of these forms:
//   ;; line 12 in file "main.c"   where the function begins
//   ;main.c: 14: count++;         with the source text
//   line 14                       a marker, with a tab before each word
class TLstReader {
public:
    TLstReader(CHiTech2Zent &converter, const std::string &path) : m_Converter(converter), m_Path(path) {}

    // "position" is the number of the line in the listing.
    void ReadLine(const std::string &line, std::uint32_t position) {
        const TPieces t = SplitText(line, " ");
        const std::string column = t.GetAt(1);
        const bool isRemark = column == ";;" && t.GetAt(3) == "function";
        if (isRemark && t.GetCount() == 6 && Contains(t.GetAt(2), "******"))
            BeginFunction(t.GetAt(4));
        else if (m_Function == TFunction::None)
            return;
        else if (IsEndLabel(t.GetAt(2)) || (isRemark && t.GetAt(5) == "ends"))
            EndFunction();
        else if (IsContinuation(line))
            m_CurrentLine.m_LastAddr =
                std::max(m_CurrentLine.m_LastAddr, m_CurrentLine.m_LastAddr + CountContinuedWords(line));
        else if (m_Function == TFunction::WithoutSource)
            ReadLibraryCode(t, position);
        else if (column.starts_with(";;"))
            ReadFunctionHead(line, t.GetAt(2));
        else if (column.starts_with(';') && column.ends_with(':'))
            ReadSourceRemark(column.substr(1, column.size() - 2), t.GetAt(2));
        else if (column.starts_with(LineMarker) && m_IsInSource)
            ReadLineNumber(column.substr(LineMarker.size()));
        else if (IsCode(t))
            AddCode(AddressesOf(t, m_CurrentLine.m_FileIndex, m_CurrentLine.m_Line));
    }

private:
    enum class TFunction { None, WithSource, WithoutSource };
    static constexpr std::string_view LineMarker = "\tline\t";

    static bool IsEndLabel(const std::string &piece) {
        const std::string_view label = Trimmed(piece);
        return label.starts_with("__end_of") && label.ends_with(':');
    }

    void BeginFunction(const std::string &symbol) {
        EndSourceLine();
        const std::string name = FunctionOfSymbol(symbol);
        m_Interrupt = name == symbol ? symbol.substr(0, 2) : "";
        m_Sources = m_Converter.m_FuncFileMap[name];
        m_Function = m_Sources.empty() ? TFunction::WithoutSource : TFunction::WithSource;
        m_IsInSource = true;
        UseSource(m_Sources.empty() ? FileNameOf(m_Path) : m_Sources[0]);
    }

    void EndFunction() {
        EndSourceLine();
        m_Function = TFunction::None;
    }

    void UseSource(const std::string &name) {
        const bool hasSource = m_Function == TFunction::WithSource;
        m_SourceKey = name;
        m_Entry = &m_Converter.m_ScdMap[m_SourceKey + m_Interrupt];
        if (m_Entry->m_Files.GetCount() > 0) return;
        m_Entry->m_Name = m_SourceKey;
        m_Entry->m_Files.Add(hasSource ? m_Converter.FindSrcPath(m_SourceKey) : m_Path);
        m_Entry->m_IsLstFile = !hasSource;
    }

    // Returns true if the file that a remark names is the source file of the current function. If several
    // files have a static function with this name, the first remark shows which file contains the current
    // function.
    bool EnterFile(const std::string &source) {
        if (std::ranges::find(m_Sources, source) != m_Sources.end()) {
            UseSource(source);
            m_Sources.clear();
        }
        m_IsInSource = source == m_SourceKey;
        return m_IsInSource;
    }

    // If a function has no C source file, the lines of the listing are used as its source lines.
    void ReadLibraryCode(const TPieces &t, std::uint32_t position) {
        if (!IsCode(t)) return;
        BeginSourceLine(position);
        AddCode(AddressesOf(t, m_CurrentLine.m_FileIndex, m_CurrentLine.m_Line));
    }

    void ReadFunctionHead(const std::string &line, const std::string &number) {
        constexpr std::string_view words = " in file ";
        const auto at = line.find(words);
        if (at == line.npos) return;
        std::string file(Trimmed(std::string_view(line).substr(at + words.size())));
        std::erase(file, '"');
        if (EnterFile(FileNameOf(file))) ReadLineNumber(number);
    }

    // "number" has the form "12:".
    void ReadSourceRemark(const std::string &file, const std::string &number) {
        if (EnterFile(file) && number.ends_with(':')) ReadLineNumber(number.substr(0, number.size() - 1));
    }

    // Ignores markers with "0" or "#" instead of a number. The code after them belongs to the previous line.
    void ReadLineNumber(const std::string &text) {
        if (const int line = ReadNumber(text).value_or(0); line > 0)
            BeginSourceLine(static_cast<std::uint32_t>(line));
    }

    void AddCode(const CPcCounterInfo &code) {
        if (m_HasCode && code.m_FirstAddr >= m_CurrentLine.m_FirstAddr) {
            m_CurrentLine.m_LastAddr = code.m_LastAddr;
            return;
        }
        // If the code of a source line continues at a lower address, the line gets another record.
        if (m_HasCode) AddRecord(*m_Entry, m_CurrentLine);
        m_CurrentLine = code;
        m_HasCode = true;
    }

    void BeginSourceLine(std::uint32_t line) {
        EndSourceLine();
        m_CurrentLine = {FileIndex(*m_Entry, m_SourceKey), line, 0, 0};
    }

    void EndSourceLine() {
        if (m_HasCode) AddRecord(*m_Entry, m_CurrentLine);
        m_CurrentLine = {};
        m_HasCode = false;
    }

    CHiTech2Zent &m_Converter;
    const std::string &m_Path;
    TFunction m_Function = TFunction::None;
    // The source files that have a function with the current name. Empty after the right file has been found.
    std::vector<std::string> m_Sources;
    // The file name of the function's source file, or of the listing if there is no source file.
    std::string m_SourceKey;
    // "i1" or "i2" if the current function is an interrupt's own copy, see FunctionOfSymbol(). The copies are
    // written into blocks of their own, so that the debugger can distinguish them from the original code.
    std::string m_Interrupt;
    CScdInfo *m_Entry = nullptr;
    CPcCounterInfo m_CurrentLine; // the source line whose code is being read
    bool m_HasCode = false;       // true if some code of this line has been read
    // False after a remark that names another file, such as a header. Line markers are ignored while
    // this is false.
    bool m_IsInSource = false;
};

} // namespace

bool CHiTech2Zent::ReadLstFile(const std::string &path) {
    std::vector<std::string> lines;
    if (!ReadLines(path, lines)) return false;

    TLstReader reader(*this, path);
    for (std::uint32_t position = 1; position <= lines.size(); ++position) {
        std::string line = lines[position - 1];
        // A long file name can continue on the next two lines.
        const std::size_t end = std::min<std::size_t>(position + 2, lines.size());
        for (std::size_t next = position; next < end && HasOpenFileName(line); ++next) {
            std::string_view rest = lines[next];
            if (rest.starts_with(ContinuationMark)) rest.remove_prefix(ContinuationMark.size());
            line += Trimmed(rest);
        }
        reader.ReadLine(line, position);
    }
    return true;
}

// The start-up code has no C source file, so its records contain the line numbers that are printed in the
// listing. If the environment variable SYMBRIDGE_TRACE contains a path, also writes the columns of each line
// to this file.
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
        if (IsCode(t)) AddRecord(entry, AddressesOf(t, 0, NumberInColumn(t.GetAt(0), 10)));
        for (const std::string &piece : t)
            trace += "(" + piece + ")";
        trace += '\n';
    }
    const char *tracePath = std::getenv("SYMBRIDGE_TRACE");
    if (tracePath && !WriteWholeFile(tracePath, trace))
        m_Errors.push_back("cannot write \"" + std::string(tracePath) + "\"");
    return true;
}
