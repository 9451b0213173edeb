#include "sample/toolchain/picc/Image.h"

#include <algorithm>
#include <numeric>

#include "sample/toolchain/CallCheck.h"
#include "sample/toolchain/Labels.h"
#include "tools/common/Text.h"

namespace fenncc {

namespace {

// SelectPage is a pseudo-instruction: "page label" selects the page of the label for the next jump. It is
// later replaced by an instruction that sets or clears PageBit in PCLATH. InterruptedPage is a variable that
// stores this bit during an interrupt.
const std::string SelectPage = "page", PageBit = "0x0A,3", InterruptedPage = "interruptedPage";

bool IsJump(const TInstruction &instruction) {
    return instruction.mnemonic == "goto" || instruction.mnemonic == "call";
}

bool ChangesBit(const TInstruction &instruction) {
    return instruction.mnemonic == "bcf" || instruction.mnemonic == "bsf";
}

// Returns the label of the routine that initializes the variables of a module before main() starts.
std::string StartRoutine(const TModule &module) { return "init?" + module.program.name; }

TPosition StartOf(const TPart &part) {
    const TPosition position = part.code.front().position;
    return position.line > 0 ? position : TPosition{0, 1};
}

} // namespace

int TPart::Size() const {
    return static_cast<int>(
        std::count_if(code.begin(), code.end(), [](const auto &step) { return !step.mnemonic.empty(); }));
}

void TImage::Build(std::deque<TModule> &modules, std::size_t sources) {
    AddStartup();
    ChooseModules(modules, sources);
    CheckDefinitions();
    for (TModule *module : m_Modules) {
        const auto &ram = module->code.ram;
        SkipPlacedRam(std::accumulate(ram.begin(), ram.end(), 0, [](int bytes, const TReserved &variable) {
            return bytes + variable.bytes;
        }));
        for (const TReserved &variable : ram)
            Reserve(*module, variable);
    }
    if (m_HasErrors) return;
    MakeParts();
    if (!PlaceParts(false)) {
        SelectPages();
        PlaceParts(true);
    }
    if (m_HasErrors) return;
    std::sort(m_Parts.begin(), m_Parts.end(), [](auto &a, auto &b) { return a.address < b.address; });
    SetLabels();
    for (TPart &part : m_Parts)
        Encode(part);
    if (!m_HasErrors) WarnOfCalls();
}

// Reports an error, unless it has already been reported for the same line. Errors in the start-up code are
// reported for the first source file.
void TImage::Report(TModule &module, TPosition position, const std::string &text) {
    m_HasErrors = true;
    if (!m_ReportedErrors.insert({&module, position.line, text}).second) return;
    const bool isStart = &module == &m_Start;
    (isStart ? *m_Modules[1] : module).messages.Error({isStart ? TPosition{0, 1} : position, text});
}

int TImage::UsedRom() const {
    return static_cast<int>(std::count(m_UsedWords.begin(), m_UsedWords.end(), true));
}

// ---- Which modules belong to the program

// Returns the module that defines a label, or null if there is none. Searches in "module" first.
const TModule *TImage::OwnerOf(const TModule &module, const std::string &label) const {
    if (module.labels.contains(label)) return &module;
    const auto found = std::find_if(m_Modules.begin(), m_Modules.end(),
                                    [&](const TModule *other) { return other->labels.contains(label); });
    return found == m_Modules.end() ? nullptr : *found;
}

void TImage::ChooseModules(std::deque<TModule> &modules, std::size_t sources) {
    m_Modules = {&m_Start};
    for (TModule &module : modules) {
        for (const TInstruction &step : module.code.instructions)
            if (!step.label.empty()) module.labels.emplace(step.label, 0);
        for (const TPlacedCode &table : module.code.tables)
            module.labels.emplace(table.instructions[0].label, 0);
        for (const TReserved &variable : module.code.ram)
            module.labels.emplace(variable.label, 0);
        if (m_Modules.size() <= sources) m_Modules.push_back(&module);
    }
    for (std::size_t i = 0; i < m_Modules.size(); ++i) {
        const auto need = [&](const std::string &name) -> ::TValue {
            if (OwnerOf(*m_Modules[i], name)) return {};
            const auto found = std::find_if(modules.begin(), modules.end(), [&](const TModule &other) {
                return other.labels.contains(name);
            });
            if (found != modules.end()) m_Modules.push_back(&*found);
            return {};
        };
        const auto lookThrough = [&](const std::vector<TInstruction> &code) {
            for (const TInstruction &step : code)
                try {
                    if (!step.mnemonic.empty()) WordOf(step, need);
                } catch (const TSourceError &) { // Encode() reports this error
                }
        };
        const TMachineCode &code = m_Modules[i]->code;
        lookThrough(code.instructions);
        for (const TPlacedCode &table : code.tables)
            lookThrough(table.instructions);
    }
}

// Reports names that are defined twice, unless the program replaces a function of a library.
void TImage::CheckDefinitions() {
    std::set<std::string> known;
    for (TModule *module : m_Modules)
        for (const TGlobal &global : GlobalsOf(module->program))
            if (!known.insert(global.label).second && !(module->isFromLibrary && global.isFunction))
                Report(*module, global.position,
                       "\"" + global.name + "\" is already defined in another source file");
}

// Moves m_NextRam to the next address at which this many bytes are free. The variables of a source file are
// stored together, and must not overlap variables whose address is specified in the source text.
void TImage::SkipPlacedRam(int bytes) {
    for (bool isFree = false; !isFree;) {
        isFree = true;
        for (const TModule *module : m_Modules)
            for (const TReserved &placed : module->code.placed)
                if (placed.address < m_NextRam + bytes && m_NextRam < placed.address + placed.bytes) {
                    m_NextRam = placed.address + placed.bytes;
                    isFree = false;
                }
    }
}

void TImage::Reserve(TModule &module, const TReserved &variable) {
    if (m_HasErrors) return;
    if (m_NextRam + variable.bytes > m_Memory.ramEnd + 1)
        Report(module, {0, 1},
               Format("no space in RAM for %d bytes of \"", variable.bytes) + NameOf(variable.label) + "\"");
    else
        module.labels[variable.label] = m_NextRam;
    m_NextRam += variable.bytes;
}

// ---- Dividing the program into parts

void TImage::AddStartup() {
    m_Start.messages.files = {"startup"};
    m_Start.code.vectors = {{0, {{"", "goto", "startup", {}}}}};
    m_Start.code.parts = {0};
    m_Start.code.instructions = {{"startup", "", "", {}}, {"", "goto", "_main", {}}};
    m_Start.labels["startup"] = 0;
}

void TImage::MakeParts() {
    auto &startup = m_Start.code.instructions;
    for (TModule *module : m_Modules) {
        if (module->labels.contains(StartRoutine(*module)))
            startup.insert(startup.end() - 1, {"", "call", StartRoutine(*module), {}});
        for (const TFunction &function : module->program.functions)
            if (function.isInterrupt && function.body)
                m_Start.code.vectors.push_back({*function.vector, {{"", "goto", function.label, {}}}});
    }
    for (TModule *module : m_Modules) {
        const TMachineCode &code = module->code;
        for (std::size_t i = 0; i < code.parts.size(); ++i) {
            const auto at = [&](std::size_t part) {
                const std::size_t step =
                    part < code.parts.size() ? code.parts[part] : code.instructions.size();
                return code.instructions.begin() + static_cast<std::ptrdiff_t>(step);
            };
            m_Parts.push_back({module, {at(i), at(i + 1)}});
        }
        for (const TPlacedCode &table : code.tables)
            m_Parts.push_back(
                {module, table.instructions, table.address.has_value(), table.address.value_or(0)});
    }
    for (const TPlacedCode &vector : m_Start.code.vectors)
        m_Parts.push_back({&m_Start, vector.instructions, true, *vector.address});
    for (TPart &part : m_Parts)
        part.isStartup = part.module == &m_Start || part.Name() == StartRoutine(*part.module);
}

// Adds page selections to a program that does not fit into the first page. PCLATH always selects the page of
// the running part, except immediately before a jump to another part.
void TImage::SelectPages() {
    SkipPlacedRam(1);
    Reserve(m_Start, {InterruptedPage, 1});
    for (TPart &part : m_Parts)
        if (!part.IsTable()) SelectPages(part);
}

void TImage::SelectPages(TPart &part) {
    const std::vector<TInstruction> code = std::move(part.code);
    part.code.clear();
    std::set<std::string> own;
    for (const TInstruction &step : code)
        own.insert(step.label);
    const auto add = [&](const TInstruction &at, const std::string &mnemonic, const std::string &operands) {
        part.code.push_back({"", mnemonic, operands, at.position});
    };
    // Copies a bit without changing W and the flags, because the interrupted program still needs them.
    const auto copyBit = [&](const TInstruction &at, const std::string &from, const std::string &to) {
        for (const bool isSet : {true, false}) {
            add(at, isSet ? "btfsc" : "btfss", from);
            add(at, isSet ? "bsf" : "bcf", to);
        }
    };

    if (part.isPlaced && part.address > 0) copyBit(code[0], PageBit, InterruptedPage + ",0");
    for (const TInstruction &step : code) {
        if (!step.label.empty()) part.code.push_back({step.label, "", "", step.position});
        if (step.mnemonic.empty()) continue;
        const bool isOutside = IsJump(step) && !own.contains(step.operands);
        // Programs that analyse the machine code treat an instruction that changes a bit before a jump as a
        // page selection. So if the program changes a bit there, a real page selection is added.
        const auto before = std::find_if(part.code.rbegin(), part.code.rend(),
                                         [](const TInstruction &other) { return !other.mnemonic.empty(); });
        const bool isMisleading = IsJump(step) && before != part.code.rend() && ChangesBit(*before);
        const auto select = [&](std::string label) { // a copy, because add() can move the text of part.Name()
            add(step, "bcf", UpperPageBit);
            add(step, SelectPage, label);
        };
        if (isOutside || isMisleading) select(step.operands);
        if (step.mnemonic == "reti") copyBit(step, InterruptedPage + ",0", PageBit);
        add(step, step.mnemonic, step.operands);
        if (isOutside && step.mnemonic == "call") select(part.Name());
    }
}

// ---- Choosing the addresses of the parts

// Chooses an address for each part. Returns false if there is not enough space. Parts whose address is
// specified are placed first. Tables are placed last, because they may be anywhere in the ROM.
bool TImage::PlaceParts(bool isPaged) {
    const auto rank = [](const TPart &part) {
        if (part.isPlaced) return 0;
        return part.IsTable() ? 2 : 1;
    };
    std::stable_sort(m_Parts.begin(), m_Parts.end(),
                     [&](const TPart &a, const TPart &b) { return rank(a) < rank(b); });
    m_UsedWords.assign(static_cast<std::size_t>(m_Memory.romSize), false);
    const auto failed =
        std::find_if(m_Parts.begin(), m_Parts.end(), [&](TPart &part) { return !Place(part, isPaged); });
    if (failed == m_Parts.end()) return true;
    if (isPaged)
        Report(*failed->module, StartOf(*failed), Format("no space in ROM for %d words", failed->Size()));
    return false;
}

// Chooses an address for a part. Code must fit into one page, and this must be the first page if the program
// has no page selections.
bool TImage::Place(TPart &part, bool isPaged) {
    const int size = part.Size(), end = isPaged || part.IsTable() ? m_Memory.romSize : PageSize;
    const auto isFree = [&](int start) {
        const bool isOnOnePage = part.IsTable() || start / PageSize == (start + size - 1) / PageSize;
        const auto first = m_UsedWords.begin() + start;
        return isOnOnePage && std::find(first, first + size, true) == first + size;
    };
    int start = part.isPlaced ? part.address : 0;
    while (start + size <= end && !isFree(start) && !part.isPlaced)
        ++start;
    if (start + size > end || !isFree(start)) return false;
    part.address = start;
    std::fill_n(m_UsedWords.begin() + start, size, true);
    return true;
}

void TImage::SetLabels() {
    for (const TPart &part : m_Parts) {
        int address = part.address;
        for (const TInstruction &step : part.code) {
            if (!step.label.empty()) part.module->labels[step.label] = address;
            address += !step.mnemonic.empty();
        }
    }
}

// ---- Creating the machine code

int TImage::AddressOf(const TModule &module, const std::string &label) const {
    const TModule *owner = OwnerOf(module, label);
    if (!owner) throw TSourceError("\"" + NameOf(label) + "\" is not defined");
    return owner->AddressOf(label);
}

void TImage::Encode(TPart &part) {
    const auto lookUp = [&](const std::string &name) -> ::TValue { return {AddressOf(*part.module, name)}; };
    for (TInstruction &step : part.code) {
        if (step.mnemonic.empty()) continue;
        try {
            if (step.mnemonic == SelectPage) {
                step.mnemonic = lookUp(step.operands).number < PageSize ? "bcf" : "bsf";
                step.operands = PageBit;
            }
            part.words.push_back(WordOf(step, lookUp));
        } catch (const TSourceError &error) {
            Report(*part.module, step.position, error.what());
        }
    }
}

std::uint16_t TImage::WordOf(const TInstruction &instruction, const TLookUp &lookUp) const {
    const TCoeEntry *entry = m_Instructions.Find(instruction.mnemonic);
    if (!entry) throw TSourceError("unknown instruction \"" + instruction.mnemonic + "\"");
    auto word = static_cast<std::uint16_t>(entry->opcode);
    std::string_view rest = instruction.operands;
    for (int operand = 1; !rest.empty(); ++operand) {
        const std::string_view text = rest.substr(0, rest.find(','));
        rest.remove_prefix(std::min(text.size() + 1, rest.size()));
        std::int64_t number = text == "F";
        if (text != "F" && text != "W") number = Evaluate(text, lookUp).number;
        if (entry->kind == TCoeKind::Address) number %= PageSize;
        if (!m_Instructions.PutOperand(word, operand, number))
            throw TSourceError("\"" + std::string(text) + "\" is out of range");
    }
    return word;
}

// Checks the calls of the whole program, for example for too many nested calls. Each warning is reported for
// the line in the program's own source files that makes the call.
void TImage::WarnOfCalls() {
    TLinkedProgram program;
    program.chip.stackLevels = StackLevels;
    program.chip.enableRegister = EnableRegister;
    std::map<int, std::pair<TModule *, TPosition>> locations;
    for (const TPart &part : m_Parts) {
        int address = part.address;
        for (const TInstruction &step : part.code) {
            const bool isRuntime = part.module->program.name.empty();
            if (!step.label.empty() && isRuntime) program.AddRuntime(address, step.label);
            if (step.mnemonic.empty()) continue;
            const std::uint16_t word = part.words[static_cast<std::size_t>(address - part.address)];
            const TCoeEntry *entry = FindInstruction(m_Instructions.Table(), word);
            program.code[address] = {entry, IsJump(step) ? TOperands{AddressOf(*part.module, step.operands)}
                                                         : OperandsOf(*entry, word, false)};
            if (!isRuntime && !part.module->isFromLibrary) locations[address] = {part.module, step.position};
            ++address;
        }
    }
    for (TModule *module : m_Modules) {
        std::set<std::string> variables;
        for (const TReserved &variable : module->code.ram)
            variables.insert(variable.label);
        for (const TFunction &function : module->program.functions)
            if (function.body)
                program.AddRoutine(module->AddressOf(function.label), function.label, true, variables);
    }
    program.routines[0] = {"main"};
    if (program.code.contains(InterruptEntry) && m_Start.code.vectors.size() > 1)
        program.chip.interrupts = {{InterruptEntry, EnableAll, EnableOne}};
    for (const TCallWarning &warning : CheckCalls(program)) {
        const auto call = std::find_if(warning.calls.begin(), warning.calls.end(), [&](int address) {
            return locations.contains(address) && locations[address].second.line > 0;
        });
        const auto &[module, position] =
            call == warning.calls.end() ? std::pair{m_Modules[1], TPosition{0, 1}} : locations[*call];
        module->messages.Warn(position, warning.text);
    }
}

} // namespace fenncc
