#include "sample/toolchain/Linker.h"

#include <algorithm>
#include <cstdio>
#include <deque>
#include <set>
#include <utility>

#include "sample/toolchain/CallCheck.h"
#include "sample/toolchain/Expression.h"
#include "sample/toolchain/Instructions.h"
#include "sample/toolchain/Labels.h"
#include "sample/toolchain/ObjectFile.h"
#include "tools/common/Disassembly.h"
#include "tools/common/Files.h"
#include "tools/common/Numbers.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

namespace {

constexpr std::uint32_t AddressCount = 0x10000;

struct TMemory {
    std::uint32_t start = 0, size = 0;
    std::vector<bool> taken = std::vector<bool>(AddressCount);

    // Returns the address of the first gap that is large enough, or nothing if there is none.
    std::optional<std::uint32_t> FindRoom(std::uint32_t wanted) const {
        std::uint32_t room = 0;
        for (std::uint32_t at = start; at < std::min(start + size, AddressCount); ++at) {
            if (room == wanted) return at - room;
            room = taken[at] ? 0 : room + 1;
        }
        if (room < wanted) return {};
        return std::min(start + size, AddressCount) - room;
    }

    // Returns the address that is reported to the IDE as the start of the free memory. The free bytes may be
    // in several gaps, but the IDE treats all memory below this address as used, and all memory above it as
    // free. Above the returned address, there are as many free bytes as in the largest gap.
    std::uint32_t StartOfFreeMemory() const {
        std::uint32_t at = std::min(start + size, AddressCount), free = 0;
        while (FindRoom(free + 1))
            ++free;
        while (free > 0)
            free -= !taken[--at];
        return at;
    }
};

struct TInput {
    std::string path; // "" for library members and startup code
    TObject object;
    std::vector<std::uint32_t> starts; // addresses of the object's segments

    // Returns true if the source file itself has placed code at this address with ".org".
    bool HasFixedCodeAt(std::uint32_t address) const {
        return std::any_of(object.segments.begin(), object.segments.end(), [&](const TSegment &segment) {
            return segment.address && !segment.isData && address >= *segment.address &&
                   address < *segment.address + segment.size;
        });
    }
};

struct TLabel {
    const TInput *input = nullptr;
    const TSymbol *symbol = nullptr;
    bool isAmbiguous = false;

    std::uint32_t Address() const {
        const TValue &value = symbol->value;
        return static_cast<std::uint32_t>(value.number) +
               (value.segment < 0 ? 0 : input->starts[value.segment]);
    }
};

bool IsCSource(const std::string &source) {
    const std::string extension = ExtensionOf(source);
    return SameText(extension, ".c") || SameText(extension, ".h");
}

class TLinker {
public:
    explicit TLinker(const TToolArguments &options)
        : m_Options(options), m_CodeFile(WithSlashes(options.Value("-o"))) {}
    int Run();

private:
    void ReadChip();
    void ReadInput(const std::string &name);
    void AddObject(const std::string &path, const TObject &object);
    void CheckRedefinition(const TLabel &first, const TLabel &second);
    void TakeLibraryMembers();
    void CheckRuntimeNames();
    void AddStartup();

    void PlaceSegments();
    void PlaceCode(const TInput &input, const TSegment &segment, std::uint32_t start);
    void NoteConflict(const TInput &input, const TWord &word, std::uint32_t address);
    void FillInAddresses();
    void FillIn(const TInput &input, TWord &word, const TFixup &fixup);
    std::optional<std::int64_t> NumberOf(const TInput &input, const TValue &value) const;

    std::string StartWarning() const;
    std::string CallWarnings();

    void WriteCode();
    void WriteLabels();
    void WriteSourceLines();
    void WriteVariables();
    static std::uint32_t AddressOf(const TInput &input, std::string_view text);
    void WriteRegisters();

    void Error(const std::string &text, const std::string &location = "LINK") {
        const std::string message = location + ": Error: " + text + "\n";
        if (m_Reported.insert(message).second) m_Messages += message;
    }
    void Error(const TInput &input, const TWord &word, const std::string &text) {
        Error(text, input.object.files[word.file] + Format("(%d)", word.line));
    }
    void Write(const std::string &path, std::string_view content) {
        if (!WriteWholeFile(WithSlashes(path), content)) Error("cannot write \"" + path + "\"");
    }
    // Returns the path of an output file. If the option is missing, this is the path of the code file with
    // another extension.
    std::string Output(const std::string &option, std::string_view extension) const {
        return m_Options.Has(option) ? m_Options.Value(option) : WithExtension(m_CodeFile, extension);
    }

    const TToolArguments &m_Options;
    const std::string m_CodeFile;
    TInstructions m_Instructions;
    TMemory m_Rom, m_Ram;
    TLinkedProgram m_Program; // for CheckCalls()
    std::deque<TInput> m_Inputs;
    std::vector<TObject> m_Members;         // library members that the program has not needed yet
    std::map<std::string, TLabel> m_Labels; // by lower-case name
    std::map<std::uint32_t, std::pair<const TInput *, const TWord *>> m_Code;
    std::string m_Messages, m_Conflicts, m_ListingChanges;
    std::set<std::string> m_Reported; // prevents repeated messages about the same line
    // True after the first error about a jump that cannot reach its target. Further errors of this kind
    // are not reported.
    bool m_IsTooLong = false;
};

void TLinker::ReadChip() {
    const std::string chip = m_Options.Value("--cpu"), path = WithSlashes(m_Options.Value("-C"));
    if (!m_Instructions.Load(m_Options.toolFolder, chip))
        Error("no instruction table for chip \"" + chip + "\"");
    m_Program.chip = ReadChipFile(path);
    m_Rom.start = m_Program.chip.romStart;
    m_Rom.size = m_Program.chip.romSize;
    m_Ram.start = m_Program.chip.ramStart;
    m_Ram.size = m_Program.chip.ramSize;
    if (m_Rom.size == 0) Error("no ROM size in \"" + path + "\"");
}

void TLinker::AddObject(const std::string &path, const TObject &object) {
    TInput &input =
        m_Inputs.emplace_back(TInput{path, object, std::vector<std::uint32_t>(object.segments.size())});
    for (TSymbol &symbol : input.object.labels) {
        // Each C source file has a start routine with this name. A number makes the name unique.
        if (symbol.name == "init?") symbol.name += std::to_string(m_Inputs.size());
        const auto [label, isNew] = m_Labels.try_emplace(Lowered(symbol.name), TLabel{&input, &symbol});
        if (isNew) continue;
        if (!path.empty()) label->second.isAmbiguous = true;
        CheckRedefinition(label->second, {&input, &symbol});
    }
}

// Reports an error if two source files define the same C name. But a function of the program may replace a
// library function, and two assembler source files may use the same label.
void TLinker::CheckRedefinition(const TLabel &first, const TLabel &second) {
    const std::string &location = first.symbol->location, &other = second.symbol->location;
    const std::string &source = first.input->object.files[0], &otherSource = second.input->object.files[0];
    const bool isVariable = second.symbol->size > 0;
    if (location.empty() || other.empty() || (!IsCSource(source) && !IsCSource(otherSource)) ||
        (second.input->path.empty() && !isVariable))
        return;
    Error("\"" + NameOf(second.symbol->name) + "\" is " +
              (location == other ? "defined in both " + source + " and " + otherSource
                                 : "already defined in " + location),
          other);
}

void TLinker::ReadInput(const std::string &name) {
    if (SameText(ExtensionOf(name), ".ini")) return;
    std::string path;
    for (const std::string &folder : {FolderOf(m_CodeFile), m_Options.Value("--project-dir")})
        if (path.empty()) path = FindInFolder(folder, name);

    const std::string text = ReadWholeFile(path).value_or("");
    if (const auto members = ReadLibrary(text)) {
        for (const TMember &member : *members)
            if (const auto object = ReadObject(member.content))
                m_Members.push_back(*object);
            else
                Error("\"" + member.name + "\" in \"" + name + "\" is not an object file");
    } else if (const auto object = ReadObject(text)) {
        AddObject(path, *object);
    } else {
        Error("cannot read \"" + name + "\"");
    }
}

// Adds the library members that define missing names, then the members that these members need, and so on.
void TLinker::TakeLibraryMembers() {
    std::set<std::string> missing;
    for (std::size_t i = 0; i < m_Inputs.size(); ++i) {
        for (const TSegment &segment : m_Inputs[i].object.segments)
            for (const TWord &word : segment.words)
                for (const TFixup &fixup : word.fixups)
                    if (const std::string name = Lowered(fixup.value.label); !m_Labels.contains(name))
                        missing.insert(name);

        std::erase_if(m_Members, [&](const TObject &member) {
            const bool isNeeded =
                std::any_of(member.labels.begin(), member.labels.end(), [&](const TSymbol &label) {
                    return missing.contains(Lowered(label.name)) && !m_Labels.contains(Lowered(label.name));
                });
            if (isNeeded) AddObject({}, member);
            return isNeeded;
        });
    }
}

// Reports an error if an assembler source file defines a name that compiled C code uses for the runtime
// library, such as "op1". Otherwise, C functions would write their results to the memory at this label.
void TLinker::CheckRuntimeNames() {
    for (const TInput &input : m_Inputs) {
        if (!IsCSource(input.object.files[0])) continue;
        for (const TSegment &segment : input.object.segments)
            for (const TWord &word : segment.words)
                for (const TFixup &fixup : word.fixups) {
                    const auto label = m_Labels.find(Lowered(fixup.value.label));
                    if (label == m_Labels.end() || label->first.starts_with('_')) continue;
                    const auto &[owner, symbol, isAmbiguous] = label->second;
                    if (!owner->path.empty() && !IsCSource(owner->object.files[0]))
                        Error("\"" + symbol->name + "\" is reserved for the C compiler", symbol->location);
                }
    }
}

// Adds the startup code, which calls a routine of each C source file to initialize its variables, and then
// jumps to main. It does not call main, because a step over this call in the debugger would run the whole
// program.
void TLinker::AddStartup() {
    if (!m_Labels.contains("_main") || m_Labels.contains("startup")) return;
    TSegment code, reset{false, 0};
    auto add = [&](TSegment &segment, const char *mnemonic, const std::string &target) {
        const TCoeEntry *entry = m_Instructions.Find(mnemonic);
        if (!entry) return;
        TWord word;
        word.code = entry->opcode;
        word.text = std::string("| ") + mnemonic;
        word.fixups.push_back({1, {0, -1, target}});
        segment.words.push_back(word);
        ++segment.size;
    };
    for (const auto &[name, label] : m_Labels)
        if (name.starts_with("init?") && name.find('?', 5) == name.npos) add(code, "call", name);
    add(code, "goto", "_main");
    // The compiler adds the jump from address 0 to the startup code if it compiles main. If main is in an
    // assembler source file, the jump is added here.
    const auto isFromC = [](const TInput &input) { return IsCSource(input.object.files[0]); };
    const auto beginsAt0 = [](const TInput &input) {
        return std::any_of(
            input.object.segments.begin(), input.object.segments.end(),
            [](const TSegment &segment) { return segment.address == 0 && !segment.words.empty(); });
    };
    if (std::any_of(m_Inputs.begin(), m_Inputs.end(), isFromC) &&
        std::none_of(m_Inputs.begin(), m_Inputs.end(), beginsAt0))
        add(reset, "goto", "startup");
    AddObject({}, {{"startup"}, {code, reset}, {{"startup", {0, 0}, 0, {}}}, {}, {}});
}

void TLinker::NoteConflict(const TInput &input, const TWord &word, std::uint32_t address) {
    std::string path = input.object.files[word.file];
    std::replace(path.begin(), path.end(), ' ', '*');
    m_Conflicts += path + Format(" %d word %04X at %04X\n", word.line, word.code, address);
}

void TLinker::PlaceCode(const TInput &input, const TSegment &segment, std::uint32_t start) {
    for (const TWord &word : segment.words) {
        const std::uint32_t address = start++;
        if (address < m_Rom.start || address >= m_Rom.start + m_Rom.size)
            return Error(input, word, Format("address 0x%04X is outside the ROM", address));
        const auto [code, isFree] = m_Code.try_emplace(address, &input, &word);
        m_Rom.taken[address] = true;
        if (isFree) continue;
        NoteConflict(*code->second.first, *code->second.second, address);
        NoteConflict(input, word, address);
    }
}

// Places segments with a fixed address first, then the other segments in the gaps. Tables come last, because
// CALL does not have to reach them.
void TLinker::PlaceSegments() {
    enum TTurn { Fixed, Free, Tables };
    for (const TTurn turn : {Fixed, Free, Tables})
        for (TInput &input : m_Inputs)
            for (std::size_t i = 0; i < input.object.segments.size(); ++i) {
                const TSegment &segment = input.object.segments[i];
                if (turn != (segment.address ? Fixed : segment.isTable ? Tables : Free)) continue;
                TMemory &memory = segment.isData ? m_Ram : m_Rom;
                const auto size =
                    segment.isData ? segment.size : static_cast<std::uint32_t>(segment.words.size());
                const auto start = segment.address ? segment.address : memory.FindRoom(size);
                if (!start) {
                    Error(Format(segment.isData ? "no space in RAM for %u bytes of "
                                                : "no space in ROM for %u words of ",
                                 size) +
                          input.object.files[0]);
                    continue;
                }
                input.starts[i] = *start;
                if (!segment.isData)
                    PlaceCode(input, segment, *start);
                else
                    for (std::uint32_t at = *start; at < std::min(*start + size, AddressCount); ++at)
                        memory.taken[at] = true;
            }
    if (m_Conflicts.empty()) return;
    const std::string path = WithExtension(m_CodeFile, ".CFT");
    Write(path, m_Conflicts);
    Error("Program Address Conflict or Overlap, see " + path);
}

std::optional<std::int64_t> TLinker::NumberOf(const TInput &input, const TValue &value) const {
    if (value.segment >= 0) return value.ResolvedAt(input.starts[value.segment]);
    if (value.label.empty()) return value.ResolvedAt(0);
    const auto label = m_Labels.find(Lowered(value.label));
    if (label == m_Labels.end() || label->second.isAmbiguous) return {};
    return value.ResolvedAt(label->second.Address());
}

void TLinker::FillIn(const TInput &input, TWord &word, const TFixup &fixup) {
    const auto number = NumberOf(input, fixup.value);
    if (!number) {
        const std::string &label = fixup.value.label;
        const bool isKnown = m_Labels.contains(Lowered(label));
        return Error(input, word,
                     "\"" + (IsCSource(input.object.files[word.file]) ? NameOf(label) : label) +
                         (isKnown ? "\" is defined in several source files" : "\" is not defined"));
    }
    if (m_Instructions.PutOperand(word.code, fixup.operand, *number)) return;
    const std::string reach = fixup.operand > 0 ? m_Instructions.OutOfReach(word.code, *number) : "";
    if (reach.empty())
        return Error(input, word, Format("0x%llX is out of range", static_cast<unsigned long long>(*number)));
    if (!m_IsTooLong) Error(input, word, reach);
    m_IsTooLong = true;
}

void TLinker::FillInAddresses() {
    for (TInput &input : m_Inputs)
        for (TSegment &segment : input.object.segments) {
            std::uint32_t listed = segment.address.value_or(0);
            for (TWord &word : segment.words) {
                for (const TFixup &fixup : word.fixups)
                    FillIn(input, word, fixup);
                // The assembler's listing does not contain the final addresses, so the words that contain
                // addresses are written to a separate file.
                if (!word.fixups.empty())
                    m_ListingChanges +=
                        Format("%04X%s %04X - ", listed, segment.address ? "" : "r", word.code) + word.text +
                        "\n";
                ++listed;
            }
        }
}

// Returns true if a C label belongs to a function. The label of a function consists of its name, a number if
// the name contains capitals, and "?s" if the function is static.
static bool IsFunction(std::string_view label) {
    if (label.ends_with("?s")) label.remove_suffix(2);
    const auto mark = label.find_first_of("?@");
    return mark == label.npos ||
           (label[mark] == '?' && label.find_first_not_of("0123456789ABCDEF", mark + 1) == label.npos);
}

// Returns true for a program that was translated from the output of another compiler. Each label in such a
// program consists of "_L" and its address, such as "_L1F". The other compiler has already checked the calls.
static bool IsTranslation(const TInput &input) {
    const auto &labels = input.object.labels;
    return !labels.empty() && std::ranges::all_of(labels, [&](const TSymbol &symbol) {
        return SameText(symbol.name, Format("_L%X", TLabel{&input, &symbol}.Address()));
    });
}

// Returns a warning if the beginning of the main file has no ".org" and did not fit at address 0, so that the
// chip would not start with it. The main file is the first input. There is no warning if any file contains
// ".org 0", or if there is a jump at address 0, because it probably leads to the main file.
std::string TLinker::StartWarning() const {
    if (m_Inputs.empty()) return {};
    if (const auto first = m_Code.find(m_Rom.start); first != m_Code.end()) {
        const auto &[input, word] = first->second;
        const TCoeEntry *entry = FindInstruction(m_Instructions.Table(), word->code);
        if (input->HasFixedCodeAt(m_Rom.start) || (entry && entry->mnemonic.ends_with("GOTO"))) return {};
    }
    const TInput &main = m_Inputs[0];
    for (std::size_t i = 0; i < main.starts.size(); ++i) {
        const TSegment &segment = main.object.segments[i];
        if (segment.address || segment.isData || segment.isTable || segment.words.empty()) continue;
        if (main.starts[i] == m_Rom.start) return {};
        return main.object.files[segment.words[0].file] + Format("(%d): Warning: ", segment.words[0].line) +
               "the chip starts at address 0, but this code does not fit there; begin with \".org 0\" and a "
               "jump, and write another \".org\" before this code\n";
    }
    return {};
}

// Returns the warnings of CheckCalls(). Each warning is reported for the innermost call that is in one of the
// user's source files.
std::string TLinker::CallWarnings() {
    if (m_Inputs.size() == 1 && IsTranslation(m_Inputs[0])) return {};
    for (const auto &[address, owner] : m_Code) {
        const std::uint16_t word = owner.second->code;
        const TCoeEntry *entry = FindInstruction(m_Instructions.Table(), word);
        m_Program.code[static_cast<int>(address)] = {
            entry, entry ? OperandsOf(*entry, word, m_Instructions.PagedWords()) : TOperands()};
    }
    for (const TInput &input : m_Inputs) {
        const bool isFromC = IsCSource(input.object.files[0]);
        std::set<std::string> variables;
        for (const TSymbol &symbol : input.object.labels)
            if (symbol.size > 0) variables.insert(symbol.name);
        for (const TSymbol &symbol : input.object.labels) {
            const std::uint32_t address = TLabel{&input, &symbol}.Address();
            const auto code = m_Code.find(address);
            const bool isCode = symbol.size == 0 && code != m_Code.end() && code->second.first == &input;
            if (!isCode || (isFromC && !IsFunction(symbol.name))) continue;
            if (isFromC || !input.path.empty())
                m_Program.AddRoutine(static_cast<int>(address), symbol.name, isFromC, variables);
            else
                m_Program.AddRuntime(static_cast<int>(address), symbol.name);
        }
    }
    if (m_Labels.contains("_main")) m_Program.routines[m_Program.code.begin()->first] = {"main"};
    std::erase_if(m_Program.chip.interrupts, [&](const auto &interrupt) {
        const auto code = m_Code.find(static_cast<std::uint32_t>(interrupt.entry));
        return code == m_Code.end() || !code->second.first->HasFixedCodeAt(code->first);
    });

    std::string messages;
    for (const TCallWarning &warning : CheckCalls(m_Program)) {
        std::string location = "LINK";
        for (const int call : warning.calls) {
            const auto &[input, word] = m_Code.at(static_cast<std::uint32_t>(call));
            if (location == "LINK" && !input->path.empty() && word->line > 0)
                location = input->object.files[word->file] + Format("(%d)", word->line);
        }
        messages += location + ": Warning: " + warning.text + "\n";
    }
    return messages;
}

void TLinker::WriteCode() {
    const auto empty = ReadDigits(m_Options.Value("--nullcode"), 16).value_or(0x3FFF);
    std::vector<std::uint16_t> words(m_Rom.start + m_Rom.size, static_cast<std::uint16_t>(empty));
    for (const auto &[address, owner] : m_Code)
        words[address] = owner.second->code;

    const std::uint32_t used = m_Code.empty() ? 0 : m_Code.rbegin()->first + 1;
    const std::uint16_t counts[] = {static_cast<std::uint16_t>(words.size()),
                                    static_cast<std::uint16_t>(used)};
    Write(m_CodeFile, BytesOf(counts) + BytesOf(words));

    TListingStyle style;
    style.pagedWords = m_Instructions.PagedWords();
    const auto lines = Disassemble(words, m_Instructions.Table(), style);
    std::string listing(ListingHead);
    for (std::size_t i = 0; i < words.size(); ++i)
        listing += ListingLine(i, words[i], lines[i].text);
    Write(Output("--list", ".dlst"), listing);
    Write(WithExtension(m_CodeFile, ".lls"), "Address, linked word, text\n====\n" + m_ListingChanges);
}

void TLinker::WriteLabels() {
    std::string labels, map = "Segments\n";
    for (const auto &[name, label] : m_Labels)
        labels += Format("%04X ", label.Address()) + label.symbol->name + "\n";
    for (const TInput &input : m_Inputs)
        for (std::size_t i = 0; i < input.starts.size(); ++i)
            if (const TSegment &segment = input.object.segments[i]; segment.size > 0)
                map +=
                    Format("%04X %04X %s ", input.starts[i], segment.size, segment.isData ? "RAM" : "ROM") +
                    input.object.files[0] + "\n";
    Write(Output("-Ln", ".LBL"), labels);
    Write(Output("--mapfile", ".map"), map + "\nLabels\n" + labels);
}

// Writes the addresses of each source line, for the debugger (".scd") and as a plain list (".dbg"). If
// several objects contain a function of the same header, each copy is written into a block of its own, so
// that the debugger can distinguish them.
void TLinker::WriteSourceLines() {
    struct TRun {
        int line;
        std::uint32_t first, last;
    };
    std::map<std::pair<std::string, std::string>, std::vector<TRun>> blocks; // by source and object file
    const auto main = m_Labels.find("_main");
    const auto begin = main == m_Labels.end() ? m_Code.end() : m_Code.find(main->second.Address());
    for (auto [address, owner] : m_Code) {
        // After a reset, the debugger shows main, even if the linker has added the jump at address 0.
        if (address == 0 && owner.first->path.empty() && begin != m_Code.end()) owner = begin->second;
        if (owner.first->path.empty() || owner.second->line == 0) continue;
        auto &runs = blocks[{owner.first->object.files[owner.second->file], owner.first->path}];
        if (!runs.empty() && runs.back().line == owner.second->line && runs.back().last + 1 == address)
            runs.back().last = address;
        else
            runs.push_back({owner.second->line, address, address});
    }

    std::string correlation, lines;
    for (const char *name : {"_main", "main"})
        if (const auto entry = m_Labels.find(name); entry != m_Labels.end() && correlation.empty()) {
            const std::uint32_t address = entry->second.Address();
            const auto code = m_Code.find(address);
            const int file = code == m_Code.end() ? 0 : code->second.second->file;
            correlation = Format("main %04X ", address) + entry->second.input->object.files[file] + "\n";
        }
    for (const bool isC : {false, true})
        for (auto &[files, runs] : blocks) {
            const std::string &source = files.first;
            if (IsCSource(source) != isC) continue;
            std::stable_sort(runs.begin(), runs.end(),
                             [](const TRun &a, const TRun &b) { return a.line < b.line; });
            correlation += (isC ? "C FILE 1 {\n" : "ASM FILE 1 {\n") + source + "\n";
            for (const TRun &run : runs) {
                correlation += Format("0 %08X %04X %04X\n", run.line, run.first, run.last);
                lines += Format("%04X %04X %d ", run.first, run.last, run.line) + source + "\n";
            }
            correlation += "}\n";
        }
    Write(WithExtension(m_CodeFile, ".scd"), correlation);
    Write(Output("--dbgfile", ".dbg"), lines);
}

// Returns the value of an expression with labels of this object, such as "_count+1".
std::uint32_t TLinker::AddressOf(const TInput &input, std::string_view text) {
    const TValue value = Evaluate(text, [&](const std::string &name) -> TValue {
        for (const TSymbol &label : input.object.labels)
            if (SameText(label.name, name)) return {TLabel{&input, &label}.Address()};
        throw TSourceError("\"" + name + "\" is not defined");
    });
    return static_cast<std::uint32_t>(value.number);
}

// Writes the C variables of all source files (".cfn").
void TLinker::WriteVariables() {
    std::string table;
    std::set<std::string_view> registers; // lines of registers that the table already contains
    bool isGlobal = false;
    int skipped = 0; // open braces of a structure that the table already contains
    for (const TInput &input : m_Inputs)
        for (std::string_view line : input.object.variables) {
            if (line.starts_with('*')) isGlobal = line.starts_with("*GLOBAL");
            const bool isRegister = isGlobal && Contains(line, " @");
            if (skipped > 0 || (isRegister && !registers.insert(line).second)) {
                skipped += line.ends_with('{') - line.starts_with('}');
                continue;
            }
            for (auto start = line.find('<'); start != line.npos; start = line.find('<')) {
                const auto end = std::min(line.find('>', start), line.size() - 1);
                table.append(line.substr(0, start));
                table += Format("%X", AddressOf(input, line.substr(start + 1, end - start - 1)));
                line.remove_prefix(end + 1);
            }
            table.append(line).append("\n");
        }
    if (!table.empty()) Write(WithExtension(m_CodeFile, ".cfn"), table);
}

// Writes the names that the debugger's register views show: registers (".equ") and RAM variables (".ram").
// Ignores objects outside the folder of the code file, because the user may have a source file "lcd.equ" next
// to his "lcd.o".
void TLinker::WriteRegisters() {
    const std::string folder = JoinPath(FolderOf(m_CodeFile), "");
    for (const TInput &input : m_Inputs) {
        if (input.path.empty() || !input.path.starts_with(folder)) continue;
        std::string registers = "  No. Name                     Address\n====\n",
                    variables = " Size Name                     Address\n====\n";
        int number = 0;
        for (const TSymbol &symbol : input.object.registers)
            registers += Format("%5d %-24s %04Xh %6d %6d %-6s\n", ++number, symbol.name.c_str(),
                                static_cast<unsigned>(symbol.value.number), 0, 0, symbol.plane.c_str());
        for (const TSymbol &symbol : input.object.labels)
            if (symbol.size > 0)
                variables += Format("%5d %-24s %04Xh %-10s\n", symbol.size, symbol.name.c_str(),
                                    TLabel{&input, &symbol}.Address(), "FP0");
        Write(WithExtension(input.path, ".equ"), registers);
        Write(WithExtension(input.path, ".ram"), variables);
    }
}

int TLinker::Run() {
    if (m_CodeFile.empty()) return std::fputs("no output file specified (\"-o\")\n", stderr), 2;
    std::remove(m_CodeFile.c_str());
    ReadChip();
    for (const std::string &name : m_Options.inputs)
        ReadInput(name);
    TakeLibraryMembers();
    CheckRuntimeNames();
    AddStartup();
    if (m_Messages.empty()) PlaceSegments();
    if (m_Messages.empty()) FillInAddresses();
    if (m_Messages.empty()) {
        WriteCode();
        WriteLabels();
        WriteSourceLines();
        WriteVariables();
        WriteRegisters();
    }
    const bool complete = m_Messages.empty();
    if (complete)
        m_Messages = Format("LINK: Assignment the start address 0x%04X\n", m_Ram.StartOfFreeMemory()) +
                     StartWarning() + CallWarnings();
    const std::string messageFile = WithSlashes(Output("-e", ".LERR"));
    if (WriteWholeFile(messageFile, m_Messages)) return complete ? 0 : 1;
    std::fprintf(stderr, "cannot write \"%s\"\n", messageFile.c_str());
    return 1;
}

} // namespace

int Link(const TToolArguments &options) { return TLinker(options).Run(); }
