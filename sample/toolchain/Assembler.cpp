#include "sample/toolchain/Assembler.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "sample/toolchain/Expression.h"
#include "sample/toolchain/Instructions.h"
#include "sample/toolchain/ObjectFile.h"
#include "tools/common/Files.h"
#include "tools/common/FolderIndex.h"
#include "tools/common/Numbers.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

namespace {

constexpr std::uint32_t LargestSegment = 0x4000;
constexpr std::size_t DeepestInclude = 16;

std::vector<std::string_view> SplitOperands(std::string_view text) {
    std::vector<std::string_view> operands;
    if (Trimmed(text).empty()) return operands;
    for (std::size_t start = 0, comma = 0; comma != text.npos; start = comma + 1) {
        comma = text.find(',', start);
        operands.push_back(Trimmed(text.substr(start, comma - start)));
    }
    return operands;
}

// Returns the line without "; ..." and "/* ... */" comments. "lineNumber" is the number of this line.
// "commentLine" is the number of the line in which an open "/* ... */" comment begins, and is updated for the
// next line. 0: no comment is open.
std::string WithoutComments(std::string_view line, int lineNumber, int &commentLine) {
    std::string code;
    while (!line.empty()) {
        const auto mark = commentLine ? line.find("*/") : std::min(line.find(';'), line.find("/*"));
        if (!commentLine) code += line.substr(0, mark);
        if (mark == line.npos || line[mark] == ';') break;
        commentLine = commentLine ? 0 : lineNumber;
        line.remove_prefix(mark + 2);
    }
    return std::string(Trimmed(code));
}

bool IsName(std::string_view text) {
    auto fits = [](char c) {
        return c == '_' || c == '.' || c == '?' || c == '@' || std::isalnum(static_cast<unsigned char>(c));
    };
    return !text.empty() && !std::isdigit(static_cast<unsigned char>(text[0])) &&
           std::all_of(text.begin(), text.end(), fits);
}

class TAssembler {
public:
    explicit TAssembler(const TToolArguments &options) : m_Options(options) {}
    int Run();

private:
    struct TDefinition {
        TSymbol symbol;
        bool isLabel = false;
        int pass = 0; // the last pass that has defined this name
    };

    void RunPass(int pass, const std::string &source);
    void AssembleFile(const std::string &path);
    void AssembleLine(std::string_view line);
    void Statement(std::string_view text);
    bool Directive(const std::string &keyword, std::string_view rest);
    void Instruction(const TCoeEntry &entry, std::string_view rest);
    void Include(std::string_view name);

    void Define(std::string_view name, const TValue &value, bool isLabel);
    TValue Value(std::string_view text);
    std::uint32_t Number(std::string_view text);
    void ThrowDoesNotFit(const std::string &reach, std::string_view text);
    void PutOperand(TWord &word, int operand, std::string_view text);
    int FileIndex(const std::string &path);

    TSegment &Segment() { return m_Object.segments[m_Segments[m_InData]]; }
    void NewSegment(std::string_view address);
    TValue CurrentAddress();
    TWord &NewWord(std::uint32_t code);
    void Reserve(std::uint32_t size);

    std::string SourceLocation() const; // the current source line for messages: "main.asm(12)"
    void Report(const std::string &kind, const std::string &text);
    void List(std::string_view line, const TValue &start, std::size_t firstWord);

    const TToolArguments &m_Options;
    TInstructions m_Instructions;
    TObject m_Object;
    std::map<std::string, TDefinition> m_Definitions; // by lower-case name
    TDefinition *m_LastLabel = nullptr;
    std::vector<TDefinition *> m_Used;  // definitions that the current expression uses
    TValue m_CurrentAddress;            // the value of "$": the address of the current word or line
    std::size_t m_Segments[2] = {0, 1}; // indexes of the current code segment and data segment
    bool m_InData = false, m_Ended = false;
    int m_Pass = 0, m_File = 0, m_Line = 1;
    int m_CommentLine = 0; // the line in which an open "/* ... */" comment begins; 0: none is open
    // The C source file from which the compiler generated the current lines; "" in an assembler source file.
    std::string m_CSource;
    int m_CLine = 0;
    // The number of words in the ROM. 0: unknown, or an error has reported that the program is too long.
    std::uint32_t m_RomSize = 0;
    std::vector<std::string> m_OpenFiles;
    TFolderIndex m_Folders;
    std::string m_Messages, m_Listing;
    bool m_HasErrors = false;
    // True after the first error about a program that is too long or a jump that cannot reach its target.
    // Later jumps that cannot reach their targets are not reported.
    bool m_IsTooLong = false;
};

std::string TAssembler::SourceLocation() const {
    const bool isFromC = m_CLine > 0;
    return (isFromC ? m_CSource : m_OpenFiles.back()) + Format("(%d)", isFromC ? m_CLine : m_Line);
}

void TAssembler::Report(const std::string &kind, const std::string &text) {
    if (m_Pass == 1) return; // the second pass finds each error again
    m_Messages += SourceLocation() + ": " + kind + ": " + text + "\n";
    m_HasErrors |= kind == "Error";
}

TValue TAssembler::CurrentAddress() {
    const TSegment &segment = Segment();
    if (segment.address) return {*segment.address + segment.size};
    return {segment.size, static_cast<int>(m_Segments[m_InData])};
}

// Starts a segment with a fixed address. Code and data without a fixed address are in segments 0 and 1, which
// RunPass() creates and the linker places.
void TAssembler::NewSegment(std::string_view address) {
    const std::uint32_t start = Number(address);
    m_Segments[m_InData] = m_Object.segments.size();
    m_Object.segments.push_back({m_InData, start});
}

void TAssembler::Reserve(std::uint32_t size) {
    TSegment &segment = Segment();
    segment.size += size;
    if (m_Pass == 1 || segment.size <= LargestSegment) return;
    m_Ended = true;
    if (m_IsTooLong) return;
    m_IsTooLong = true;
    throw TSourceError("section is too large");
}

TWord &TAssembler::NewWord(std::uint32_t code) {
    if (m_InData) throw TSourceError("code is not allowed in a \".data\" section; add \".code\" first");
    m_CurrentAddress = CurrentAddress();
    Reserve(1);
    TWord word;
    word.code = static_cast<std::uint16_t>(code);
    word.file = m_CSource.empty() ? m_File : FileIndex(m_CSource);
    word.line = m_CSource.empty() ? m_Line : m_CLine;
    Segment().words.push_back(word);
    if (m_Pass == 2 && m_RomSize > 0 && Segment().address.value_or(0) + Segment().size > m_RomSize) {
        Report("Error", Format("code does not fit into the ROM (%u words)", m_RomSize));
        m_RomSize = 0;
        m_IsTooLong = true;
    }
    return Segment().words.back();
}

void TAssembler::Define(std::string_view name, const TValue &value, bool isLabel) {
    if (!IsName(name)) throw TSourceError("invalid name \"" + std::string(name) + "\"");
    TDefinition &definition = m_Definitions[Lowered(name)];
    const TValue before = definition.symbol.value;
    const bool same = before == value;
    if (definition.pass == m_Pass && (isLabel || !same))
        throw TSourceError("\"" + std::string(name) + "\" is already defined");
    if (m_Pass == 2 && isLabel && !same)
        throw TSourceError("address depends on a name that is defined later");

    definition.symbol.name = name;
    definition.symbol.value = value;
    definition.symbol.size = 0;
    if (m_CSource.empty()) definition.symbol.location = SourceLocation();
    definition.isLabel = isLabel;
    definition.pass = m_Pass;
    if (isLabel) m_LastLabel = &definition;
}

TValue TAssembler::Value(std::string_view text) {
    m_Used.clear();
    return Evaluate(text, [this](const std::string &name) -> TValue {
        if (name == "$") return m_CurrentAddress;
        const auto found = m_Definitions.find(Lowered(name));
        if (found != m_Definitions.end()) {
            m_Used.push_back(&found->second);
            return found->second.symbol.value;
        }
        if (m_Options.Has("--ignore-autoimport")) throw TSourceError("\"" + name + "\" is not defined");
        return {0, -1, name};
    });
}

// Returns the value of an expression that determines addresses, such as the size after ".ds". Throws
// TSourceError if this value is only known after linking.
std::uint32_t TAssembler::Number(std::string_view text) {
    const TValue value = Value(text);
    if (!value.IsNumber()) throw TSourceError("\"" + std::string(text) + "\" is not a constant");
    if (value.number < 0 || value.number > 0xFFFF)
        throw TSourceError("\"" + std::string(text) + "\" is out of range");
    return static_cast<std::uint32_t>(value.number);
}

void TAssembler::ThrowDoesNotFit(const std::string &reach, std::string_view text) {
    if (reach.empty()) throw TSourceError("\"" + std::string(text) + "\" is out of range");
    if (m_IsTooLong) return;
    m_IsTooLong = true;
    throw TSourceError(reach);
}

void TAssembler::PutOperand(TWord &word, int operand, std::string_view text) {
    const TValue value = Value(text);
    if (!value.IsNumber())
        word.fixups.push_back({operand, value});
    else if (!m_Instructions.PutOperand(word.code, operand, value.number))
        ThrowDoesNotFit(operand > 0 ? m_Instructions.OutOfReach(word.code, value.number) : "", text);
    else if (operand == 0 && (value.number < -0x2000 || value.number > 0x3FFF) &&
             !m_Instructions.PagedWords())
        Report("Warning", "\"" + std::string(text) + "\" is truncated to 14 bits");
}

void TAssembler::Instruction(const TCoeEntry &entry, std::string_view rest) {
    TWord &word = NewWord(entry.opcode);
    if (m_Pass == 1) return;

    const auto operands = SplitOperands(rest);
    const std::size_t wanted = entry.kind == TCoeKind::None ? 0 : entry.secondMask ? 2 : 1;
    if (operands.size() != wanted)
        throw TSourceError(
            Format("wrong number of operands for %s; expected %zu", entry.mnemonic.c_str(), wanted));
    if (wanted == 0) return;

    PutOperand(word, 1, operands[0]);
    // The debugger's register view shows names that are used as register addresses, so their plane is stored.
    const bool isRPlane = entry.mnemonic == "MOVWR" || entry.mnemonic == "MOVRW";
    if (entry.kind != TCoeKind::Address && !entry.mnemonic.ends_with("LW"))
        for (TDefinition *used : m_Used)
            used->symbol.plane = isRPlane ? "RP" : "FP0";
    if (wanted == 1) return;

    const bool isDestination = entry.ShiftedSecondMask() == 1;
    const std::string second = Lowered(operands[1]);
    PutOperand(word, 2,
               isDestination && second == "w"   ? "0"
               : isDestination && second == "f" ? "1"
                                                : operands[1]);
}

void TAssembler::Include(std::string_view name) {
    while (!name.empty() && (name.front() == '"' || name.front() == '<'))
        name.remove_prefix(1);
    name = Trimmed(name.substr(0, name.find_first_of("\">")));
    if (name.empty()) throw TSourceError("expected file name after \".include\"");
    std::vector<std::string> folders = {FolderOf(m_OpenFiles.back()), m_Options.Value("--project-dir")};
    if (const auto more = m_Options.values.find("-I"); more != m_Options.values.end())
        folders.insert(folders.end(), more->second.begin(), more->second.end());

    for (const std::string &folder : folders) {
        const std::string path = m_Folders.Find(folder, std::string(name));
        if (path.empty()) continue;
        if (std::count(m_OpenFiles.begin(), m_OpenFiles.end(), path))
            throw TSourceError("\"" + path + "\" includes itself");
        if (m_OpenFiles.size() == DeepestInclude) throw TSourceError("too many nested \".include\" files");
        return AssembleFile(path);
    }
    throw TSourceError("cannot find \"" + std::string(name) + "\"");
}

bool TAssembler::Directive(const std::string &keyword, std::string_view rest) {
    if (keyword == "org") {
        NewSegment(rest);
    } else if (keyword == "code" || keyword == "data") {
        m_InData = keyword == "data";
        if (!rest.empty()) NewSegment(rest);
    } else if (keyword == "table") { // constants, which the linker may place where CALL cannot reach them
        m_Segments[0] = m_Object.segments.size();
        m_Object.segments.push_back({.isTable = true});
    } else if (keyword == "ds") {
        if (!m_InData) throw TSourceError("\".ds\" is only allowed in a \".data\" section");
        const std::uint32_t size = Number(rest);
        Reserve(size);
        if (m_LastLabel) m_LastLabel->symbol.size += static_cast<int>(size);
    } else if (keyword == "dt") {
        for (std::string_view operand : SplitOperands(rest)) {
            TWord &word = NewWord(0);
            if (m_Pass == 2) PutOperand(word, 0, operand);
        }
    } else if (keyword == "include") {
        Include(rest);
    } else if (keyword == "source") {
        if (m_CSource.empty()) m_Object.files[0] = rest; // so that messages name the C source
        m_CSource = rest;
    } else if (keyword == "line") {
        m_CLine = static_cast<int>(Number(rest));
    } else if (keyword == "place") { // the source location of a label that other sources may use
        const auto label = m_Definitions.find(Lowered(TakeWord(rest)));
        if (label != m_Definitions.end()) label->second.symbol.location = Trimmed(rest);
    } else if (keyword == "variable") {
        m_Object.variables.emplace_back(rest);
    } else if (keyword == "end") {
        m_Ended = true;
    } else if (keyword == "equ" || keyword == "equal") {
        throw TSourceError("expected name without \":\" before \".equ\"");
    } else {
        // These directives have no effect: case is always ignored, and the linker always knows all names.
        return keyword == "case" || keyword == "autoimport" || keyword == "export";
    }
    return true;
}

void TAssembler::Statement(std::string_view text) {
    const auto colon = text.find(':');
    if (const std::string_view name = Trimmed(text.substr(0, colon)); colon != text.npos && IsName(name)) {
        text.remove_prefix(colon + 1);
        m_LastLabel = nullptr;
        Define(name, CurrentAddress(), true);
    }
    std::string_view rest = text;
    const std::string_view word = TakeWord(rest);
    if (word.empty()) return;

    std::string_view value = rest;
    std::string second = Lowered(TakeWord(value));
    if (second == ".equ" || second == "equ" || second == ".equal" || second == "equal")
        return Define(word, Value(value), false);

    if (const TCoeEntry *entry = m_Instructions.Find(word)) return Instruction(*entry, rest);
    if (Directive(Lowered(word.substr(word.front() == '.')), Trimmed(rest))) return;
    // If a program word is not an instruction, disassemblers write it as a hexadecimal number. Such a number
    // must begin with a digit or consist of four digits in capitals, because "add" is more likely to be a
    // misspelt instruction.
    const auto code = ReadDigits(word, 16);
    const bool isNumber = std::isdigit(static_cast<unsigned char>(word[0])) ||
                          (word.size() == 4 && word.find_first_of("abcdef") == word.npos);
    if (!code || !isNumber || *code > 0xFFFF || !Trimmed(rest).empty()) {
        const std::string quoted = "\"" + std::string(word) + "\"";
        if (word.front() == '.') throw TSourceError("unknown directive " + quoted);
        if (word.back() == ':') throw TSourceError("invalid label " + quoted);
        const bool mayBeLabel =
            IsName(word) && (second.empty() || second.front() == '.' || m_Instructions.Find(second));
        throw TSourceError("unknown instruction " + quoted +
                           (mayBeLabel ? "; if it is a label, add \":\"" : ""));
    }
    NewWord(*code);
}

// Adds lines such as "000012r 1  1A05  | source" to the listing: address, include depth, code word and source
// text. An "r" marks an address that is relative to the start of its segment, which the linker places later.
// Programs that read the listing expect the code word in column 12.
void TAssembler::List(std::string_view line, const TValue &start, std::size_t firstWord) {
    if (m_Pass == 1) return;
    auto &words = Segment().words;
    // Words from included files are already in the listing.
    while (firstWord < words.size() && !words[firstWord].text.empty())
        ++firstWord;
    const bool isIncluded = m_OpenFiles.size() > 1;
    if (isIncluded && firstWord >= words.size()) return;

    std::string text = "| " + std::string(line);
    TValue address = start;
    const int depth = static_cast<int>(std::min<std::size_t>(m_OpenFiles.size(), 9));
    auto column = [&] {
        return Format(address.segment < 0 ? "%06X 0%d  " : "%06Xr %d  ",
                      static_cast<unsigned>(address.number), depth);
    };
    if (firstWord >= words.size()) m_Listing += column() + "      " + text + "\n";
    for (; firstWord < words.size(); ++firstWord) {
        m_Listing += column() + Format("%04X  ", words[firstWord].code) + text + "\n";
        words[firstWord].text = text;
        ++address.number;
        text = "|";
    }
}

void TAssembler::AssembleLine(std::string_view line) {
    const std::string text = WithoutComments(line, m_Line, m_CommentLine);
    const std::size_t segment = m_Segments[m_InData], firstWord = Segment().words.size();
    const TValue start = m_CurrentAddress = CurrentAddress();
    try {
        Statement(text);
    } catch (const TSourceError &error) {
        // Non-ASCII blanks and commas can look like ordinary ones. File names in quotes may contain them.
        const bool hasNonAscii = !Contains(text, "\"") && std::any_of(text.begin(), text.end(), [](char c) {
            return static_cast<unsigned char>(c) >= 0x80;
        });
        Report("Error", error.what() + std::string(hasNonAscii ? " (non-ASCII character in this line)" : ""));
    }
    List(line, start, segment == m_Segments[m_InData] ? firstWord : 0);
}

int TAssembler::FileIndex(const std::string &path) {
    auto &files = m_Object.files;
    const auto index = std::find(files.begin(), files.end(), path) - files.begin();
    if (index == std::ssize(files)) files.push_back(path);
    return static_cast<int>(index);
}

void TAssembler::AssembleFile(const std::string &path) {
    const auto source = ReadWholeFile(path);
    if (!source) throw TSourceError("cannot read \"" + path + "\"");
    const int file = m_File, line = m_Line, commentLine = std::exchange(m_CommentLine, 0);
    m_File = FileIndex(path);

    m_OpenFiles.push_back(path);
    m_Line = 0;
    for (std::string_view text : LinesOf(*source)) {
        ++m_Line;
        AssembleLine(text);
        if (m_Ended) break;
    }
    if (m_CommentLine > 0 && !m_Ended) {
        m_Line = m_CommentLine;
        Report("Error", "unterminated comment");
    }
    m_OpenFiles.pop_back();
    m_Ended = false;
    m_CommentLine = commentLine;
    m_CSource.clear();
    m_CLine = 0;
    m_File = file;
    m_Line = line;
}

void TAssembler::RunPass(int pass, const std::string &source) {
    m_Pass = pass;
    m_Object = {};
    m_Object.segments = {{false, {}}, {true, {}}};
    m_Segments[0] = 0;
    m_Segments[1] = 1;
    m_InData = false;
    m_OpenFiles = {source};
    m_Line = 1;
    try {
        if (const auto defines = m_Options.values.find("-D"); defines != m_Options.values.end())
            for (const std::string &define : defines->second) {
                const auto equals = std::min(define.find('='), define.size());
                Define(define.substr(0, equals),
                       Value(equals < define.size() ? define.substr(equals + 1) : "1"), false);
            }
        m_OpenFiles.clear();
        AssembleFile(source);
    } catch (const TSourceError &error) {
        m_OpenFiles = {source};
        Report("Error", error.what());
    }
}

int TAssembler::Run() {
    if (m_Options.inputs.empty()) return std::fputs("no source file specified\n", stderr), 2;
    const std::string project = m_Options.Value("--project-dir"), input = m_Options.inputs.back();
    std::string source = FindInFolder(project, input);
    if (source.empty()) source = FindInFolder(JoinPath(project, "DEBUGFILE"), input);
    if (source.empty()) source = input;

    std::string errorFile = WithSlashes(m_Options.Value("-e"));
    if (errorFile.empty()) errorFile = JoinPath(JoinPath(project, "DEBUGFILE"), BareNameOf(input) + ".AERR");
    const std::string objectFile = WithExtension(errorFile, ".o");
    std::remove(objectFile.c_str());

    // If "--romsize" occurs twice, the second value limits a second program in the same ROM. It is ignored
    // here, because the build checks this limit itself.
    if (const auto sizes = m_Options.values.find("--romsize"); sizes != m_Options.values.end())
        m_RomSize = ReadDigits(sizes->second.front(), 10).value_or(0);

    const std::string chip = m_Options.Value("--cpu");
    if (m_Instructions.Load(m_Options.toolFolder, chip)) {
        RunPass(1, source);
        RunPass(2, source);
    } else {
        m_OpenFiles = {source};
        Report("Error", "no instruction table for chip \"" + chip + "\"");
    }

    for (const auto &[key, definition] : m_Definitions) {
        if (definition.isLabel)
            m_Object.labels.push_back(definition.symbol);
        else if (!definition.symbol.plane.empty() && definition.symbol.value.IsNumber())
            m_Object.registers.push_back(definition.symbol);
    }
    bool written = WriteWholeFile(errorFile, m_Messages);
    if (m_Options.Has("-l"))
        written &=
            WriteWholeFile(WithExtension(errorFile, ".lst"), "Fennasm 1.0 " + source + "\n" + m_Listing);
    if (!m_HasErrors) written &= WriteWholeFile(objectFile, WriteObject(m_Object));
    if (!written) std::fprintf(stderr, "cannot write \"%s\"\n", errorFile.c_str());
    return written && !m_HasErrors ? 0 : 1;
}

} // namespace

int Assemble(const TToolArguments &options) { return TAssembler(options).Run(); }
