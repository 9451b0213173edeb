#include "sample/toolchain/picc/DebugFiles.h"

#include <algorithm>
#include <set>
#include <span>

#include "sample/toolchain/c/VariableTable.h"
#include "tools/common/Files.h"
#include "tools/common/HexRecord.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

namespace fenncc {

namespace {

// Creates the type codes of the ".sdb" file. The names of structures are replaced by "S" and a number,
// because programs that read the file would mistake a short name, such as "c", for the code of a number type.
class TTypeCodes {
public:
    std::string CodeOf(const TShownType &shown) {
        std::string pointers = shown.pointers;
        if (!shown.isConst) // adds the number of the memory that each pointer can reach
            for (std::size_t i = pointers.size(); i > 0; --i)
                pointers.insert(i, ".4");
        return (shown.isConst ? "`DC" : "`") + shown.counts + pointers + NameOf(*shown.word);
    }

    std::string Definitions() {
        std::string text;
        for (std::size_t i = 0; i < m_Structures.size(); ++i) // a definition may add other structures
            text += Definition(*m_Structures[i], i);
        return text;
    }

private:
    std::string NameOf(const TType &type) {
        if (type.kind == TType::Structure) return Format("S%zu", NumberOf(type.structure));
        if (type.kind != TType::Integer) return type.kind == TType::Bit ? "b" : "v";
        return (type.isSigned ? "" : "u") + std::string(type.bytes == 1 ? "c" : type.bytes == 2 ? "i" : "l");
    }
    std::size_t NumberOf(const TStructure *structure) {
        const auto found = std::find(m_Structures.begin(), m_Structures.end(), structure);
        const auto number = static_cast<std::size_t>(found - m_Structures.begin());
        if (found == m_Structures.end()) m_Structures.push_back(structure);
        return number;
    }

    // These functions return sizes and offsets as the ".sdb" file lists them. In this file, each pointer in a
    // structure has two bytes, even if it has only one in the program.
    static int ListedSize(const TType &type) {
        if (type.kind == TType::Array) return type.count * ListedSize(*type.of);
        if (type.kind == TType::Structure) return ListedOffset(*type.structure, type.structure->size);
        return type.kind == TType::Pointer ? 2 : type.Size();
    }
    static int ListedOffset(const TStructure &structure, int offset) {
        int listed = offset;
        for (const TMember &member : structure.members) {
            if (member.width > 0 || member.offset >= offset) continue;
            if (structure.isUnion)
                listed = std::max(listed, ListedSize(*member.type));
            else
                listed += ListedSize(*member.type) - member.type->Size();
        }
        return listed;
    }

    // Returns the definition of a structure. Debuggers expect its bit fields first, each on its own line.
    std::string Definition(const TStructure &structure, std::size_t number) {
        std::string text = Format("[%c S%zu 0 %d ", structure.isUnion ? 'u' : 's', number,
                                  ListedOffset(structure, structure.size));
        for (const bool isField : {true, false})
            for (const TMember &member : structure.members) {
                if ((member.width > 0) != isField) continue;
                const int size = isField ? (member.width + 7) / 8 : ListedSize(*member.type);
                text += CodeOf(ShownType(*member.type)) + " 0 " + member.name +
                        Format(" %d %d ", size, ListedOffset(structure, member.offset));
                if (isField) text += Format("%d:%d\n", member.width, member.bit);
            }
        return text + "]\n";
    }

    std::vector<const TStructure *> m_Structures;
};

bool IsNameTaken(const TProgram &program, const TFunction &function, const TVariable &variable) {
    const auto isNamesake = [&](const TVariable *other) {
        return other != &variable && other->name == variable.name;
    };
    const auto isGlobalNamesake = [&](const TVariable &other) {
        return isNamesake(&other) && (!other.owner || other.memory == TVariable::Rom);
    };
    return std::ranges::any_of(LocalsOf(program, function), isNamesake) ||
           std::ranges::any_of(program.variables, isGlobalNamesake);
}

// Returns true if a variable is listed with the global variables. This includes the constants of functions,
// unless their name is already used.
bool IsGlobal(const TProgram &program, const TVariable &variable) {
    return !variable.owner ||
           (variable.memory == TVariable::Rom && !IsNameTaken(program, *variable.owner, variable));
}

// Calls "use" for each variable that is listed as a global one, but not for registers that are never used.
template <class Use> void ForGlobals(const TModule &module, Use use) {
    for (const TVariable &variable : module.program.variables)
        if (!variable.name.empty() && IsGlobal(module.program, variable) &&
            (variable.address ? variable.isUsed : variable.isDefined))
            use(variable);
}

// Returns the symbols of the global variables: "_count", or "tools@count" for a static variable of tools.c if
// an earlier source file has a variable with the same name.
std::map<const TVariable *, std::string> GlobalSymbols(const TImage &image) {
    std::map<const TVariable *, std::string> symbols;
    std::set<std::string> taken;
    for (const TModule *module : image.Modules())
        ForGlobals(*module, [&](const TVariable &variable) {
            const bool isSecond = !taken.insert(variable.name).second && variable.IsStatic();
            const std::string source = isSecond ? BareNameOf(module->messages.files[0]) + "@" : "_";
            symbols[&variable] = source + variable.name;
        });
    return symbols;
}

std::vector<const TVariable *> OwnLocals(const TProgram &program, const TFunction &function) {
    auto locals = LocalsOf(program, function);
    std::erase_if(locals,
                  [&](const TVariable *variable) { return variable->owner && IsGlobal(program, *variable); });
    return locals;
}

// Returns true if the address of a local variable is listed. Debuggers assume that it is valid in the whole
// function, so a variable of an inner block gets no address if another variable has the same name.
bool HasAddress(const TProgram &program, const TFunction &function, const TVariable &local) {
    const bool isOfInnerBlock = local.block && local.block != function.body;
    return local.memory != TVariable::Rom && local.bit == 0 &&
           !(isOfInnerBlock && IsNameTaken(program, function, local));
}

int AddressOf(const TModule &module, const TVariable &variable) {
    return variable.address ? *variable.address : module.AddressOf(variable.label);
}

std::string Hex(int number) { return Format("%X", static_cast<unsigned>(number)); }

// The text of a listing, in which each line begins with its number.
class TLines {
public:
    void Add(const std::string &text) { m_Text += Format("%5d ", ++m_Number) + text + "\n"; }
    // Adds an instruction with up to five words. The fourth and fifth word are written on a second line,
    // which has no number.
    void AddCode(int address, std::span<const std::uint16_t> words, const std::string &text) {
        std::string columns = AddressColumn(address), more;
        for (std::size_t i = 0; i < words.size(); ++i)
            (i < 3 ? columns : more) += Format("%04X  ", words[i]);
        Add(columns + "\t" + text);
        if (!more.empty()) m_Text += std::string(14, ' ') + more + "\n";
    }
    void AddLabel(int address, const std::string &text) { Add(AddressColumn(address) + "\t" + text); }
    std::string m_Text;

private:
    static std::string AddressColumn(int address) { return Format("%04X  ", static_cast<unsigned>(address)); }
    int m_Number = 0;
};

std::string TextOf(const TInstruction &step) { return step.mnemonic + "\t" + step.operands; }

const TFunction *FunctionOf(const TPart &part) {
    for (const TFunction &function : part.module->program.functions)
        if (function.body && function.label == part.Name()) return &function;
    return nullptr;
}

// Returns how many of the next instructions are listed as a single instruction. A jump to another page is
// listed together with the page selections before it and, if it is a call, after it. All other instructions
// are listed separately.
std::size_t LengthOfJump(std::span<const TInstruction> code) {
    const auto isSelection = [&](std::size_t at) {
        return at + 1 < code.size() && code[at].operands == TImage::UpperPageBit;
    };
    if (!isSelection(0) || code.size() < 3) return 1;
    return code[2].mnemonic == "call" && isSelection(3) ? 5 : 3;
}

class TFunctionListing {
public:
    void Add(const TPart &part) {
        const TFunction *function = FunctionOf(part);
        const std::string name = "_" + (function ? function->name : part.Name());
        m_Lines.Add(";; *************** function " + name + " *****************");
        if (function) BeginSource(*part.module, *function);
        m_Lines.Add("\tglobal\t__size_of" + name);
        m_Lines.AddLabel(part.address, "__size_of" + name + "\tequ\t__end_of" + name + "-" + name);

        std::vector<TInstruction> code = part.code;
        std::erase_if(code, [](const TInstruction &step) { return step.mnemonic.empty(); });
        for (std::size_t i = 0, length; i < code.size(); i += length) {
            length = LengthOfJump(std::span(code).subspan(i));
            if (function) Remark(*part.module, code[i].position);
            const bool isJump = length > 1;
            m_Lines.AddCode(part.address + static_cast<int>(i), std::span(part.words).subspan(i, length),
                            isJump ? "f" + TextOf(code[i + 2]) : TextOf(code[i]));
        }
        m_Lines.AddLabel(part.address + part.Size(), "__end_of" + name + ":");
        m_Lines.Add(";; =============== function " + name + " ends ============");
    }
    TLines m_Lines;

private:
    // Adds the first source line of a function as a remark and, except for main(), as a "line" marker.
    void BeginSource(const TModule &module, const TFunction &function) {
        m_Position = function.position;
        const std::string &path = module.messages.files[static_cast<std::size_t>(m_Position.file)];
        m_Lines.Add(Format(";;\t\tline %d in file \"", m_Position.line) + FileNameOf(path) + "\"");
        if (function.name != "main") m_Lines.Add(Format("\tline\t%d", m_Position.line));
    }

    void Remark(const TModule &module, TPosition position) {
        if (position.line == 0 || (position.line == m_Position.line && position.file == m_Position.file))
            return;
        m_Position = position;
        const std::string &path = module.messages.files[static_cast<std::size_t>(position.file)];
        const auto [source, isNew] = m_Sources.try_emplace(path);
        if (isNew) source->second = ReadWholeFile(path).value_or("");
        const auto lines = LinesOf(source->second);
        const auto index = static_cast<std::size_t>(position.line - 1);
        const std::string text(index < lines.size() ? Trimmed(lines[index]) : "");
        m_Lines.Add(Format("\tline\t%d", position.line));
        m_Lines.Add(";" + FileNameOf(path) + Format(": %d: ", position.line) + text);
    }

    TPosition m_Position;
    std::map<std::string, std::string> m_Sources;
};

} // namespace

std::string TypesAndVariables(const TImage &image) {
    const auto symbols = GlobalSymbols(image);
    std::string text;
    TTypeCodes types;
    int number = 0;
    for (const TModule *module : image.Modules()) {
        // Source files of libraries are left out. Debuggers only compare file names, so they could mistake
        // such a file for a source file of the program with the same name.
        if (module->program.name.empty() || module->isFromLibrary) continue;
        std::string variables;
        const auto line = [&](const std::string &name, const std::string &code, int size,
                              const char *location = "0") {
            variables += "[v " + name + " " + code + Format("  1 a %d %s ]\n", size, location);
        };
        ForGlobals(*module, [&](const TVariable &variable) {
            TShownType shown = ShownType(variable);
            // Debuggers search for a pointer in the RAM unless it is in an array, so a constant pointer is
            // listed as an array.
            if (variable.memory == TVariable::Rom && variable.type->kind == TType::Pointer)
                shown.counts = "[1]";
            line(symbols.at(&variable), types.CodeOf(shown), variable.type->Size());
        });
        for (const TFunction &function : module->program.functions) {
            if (!function.body) continue;
            line("_" + function.name, function.isInterrupt ? "`IF(v" : "`(v", 0);
            variables += "{\n";
            for (const TVariable *variable : OwnLocals(module->program, function)) {
                const std::string name = function.name + "@" + variable->name;
                const std::string code = types.CodeOf(ShownType(*variable->type));
                line(name, code, variable->type->Size());
                // The external compiler lists a parameter twice if it is passed in the register W. Programs
                // that read the file have to support this, so a first parameter of one byte is listed twice,
                // too.
                if (variable == (function.parameters.empty() ? nullptr : function.parameters[0]) &&
                    variable->type->Size() == 1)
                    line(name, code, 1, "wreg");
            }
            variables += "}\n";
        }
        text += Format("\"%d ", ++number) + module->messages.files[0] + "\n" + variables;
    }
    return types.Definitions() + text; // structures are listed before the first source
}

std::string Symbols(const TImage &image) {
    const auto symbols = GlobalSymbols(image);
    std::string text;
    for (const TModule *module : image.Modules()) {
        ForGlobals(*module, [&](const TVariable &variable) {
            const bool isBit = variable.type->kind == TType::Bit;
            const int address = AddressOf(*module, variable);
            const char *section = variable.memory == TVariable::Rom ? "STRINGS" : "BANK0";
            if (isBit) section = "BITS";
            text += symbols.at(&variable) + " " + Hex(isBit ? 8 * address : address) +
                    Format(" %d %s\n", variable.bit, section);
        });
        for (const TFunction &function : module->program.functions) {
            if (!function.body) continue;
            text += "_" + function.name + " " + Hex(module->AddressOf(function.label)) +
                    " 0 CODE\n__end_of_" + function.name + " " +
                    Hex(module->AddressOf(EndOf(function.label))) + " 0 CODE\n";
            for (const TVariable *variable : OwnLocals(module->program, function))
                text += function.name + "@" + variable->name + " " +
                        (HasAddress(module->program, function, *variable) ? Hex(AddressOf(*module, *variable))
                                                                          : "-1") +
                        " 0 BANK0\n";
        }
    }
    return text;
}

std::string Listing(const TImage &image) {
    TFunctionListing listing;
    for (const TPart &part : image.Parts())
        if (!part.isStartup && !part.IsTable()) listing.Add(part);
    return listing.m_Lines.m_Text;
}

std::string StartupSource(const TImage &image) {
    std::string text;
    for (const TPart &part : image.Parts())
        if (part.isStartup)
            for (const TInstruction &step : part.code)
                text += step.mnemonic.empty() ? step.label + ":\n"
                                              : "\t" + step.mnemonic + "\t" + step.operands + "\n";
    return text;
}

std::string StartupListing(const TImage &image) {
    TLines lines;
    for (const TPart &part : image.Parts()) {
        if (!part.isStartup) continue;
        std::size_t index = 0;
        for (const TInstruction &step : part.code)
            if (step.mnemonic.empty()) {
                lines.Add(step.label + ":");
            } else {
                lines.AddCode(part.address + static_cast<int>(index), std::span(part.words).subspan(index, 1),
                              TextOf(step));
                ++index;
            }
    }
    return lines.m_Text;
}

static std::map<int, std::uint16_t> WordsOf(const TImage &image) {
    std::map<int, std::uint16_t> words;
    for (const TPart &part : image.Parts())
        for (std::size_t i = 0; i < part.words.size(); ++i)
            words[part.address + static_cast<int>(i)] = part.words[i];
    return words;
}

// Returns a map of the ROM. Each line contains the address of its first byte, and two characters for each of
// 32 words: "##" for a used word, "--" for an empty one. Lines without used words are left out. But if the
// first word of a line is used, the previous line is always included, because programs that read the file
// only notice a gap if it ends with an empty word.
std::string CellMap(const TImage &image) {
    constexpr int wordsInLine = 32;
    std::map<int, std::string> lines;
    const auto lineOf = [&](int number) -> std::string & {
        return lines.try_emplace(number, std::string(2 * wordsInLine, '-')).first->second;
    };
    for (const auto &[address, word] : WordsOf(image)) {
        const int number = address / wordsInLine, cell = address % wordsInLine;
        if (cell == 0 && number > 0) lineOf(number - 1);
        lineOf(number).replace(static_cast<std::size_t>(2 * cell), 2, "##");
    }
    std::string text;
    for (const auto &[number, cells] : lines)
        text += Format("%08X: ", static_cast<unsigned>(2 * wordsInLine * number)) + cells + "\n";
    return text;
}

std::string HexFile(const TImage &image) {
    std::string text;
    for (const auto &[address, word] : WordsOf(image))
        text += HexWordRecord(static_cast<std::uint16_t>(2 * address), word) + "\n";
    return text.append(HexEndRecord) + "\n";
}

std::string Map(const TImage &image) {
    std::string text = "ROM\n";
    for (const TPart &part : image.Parts())
        text += Format("%04X %4d ", static_cast<unsigned>(part.address), part.Size()) + part.Name() + "\n";
    text += "\nRAM\n";
    for (const TModule *module : image.Modules())
        for (const TReserved &variable : module->code.ram)
            text += Format("%04X %4d ", static_cast<unsigned>(module->AddressOf(variable.label)),
                           variable.bytes) +
                    variable.label + "\n";
    return text;
}

std::string CrossReference(const TImage &image) {
    std::map<std::string, std::string> lines;
    for (const TModule *module : image.Modules()) {
        const auto add = [&](const std::string &name, TPosition position) {
            lines[name] = module->messages.files[static_cast<std::size_t>(position.file)] +
                          Format(" %d", position.line);
        };
        ForGlobals(*module, [&](const TVariable &variable) { add(variable.name, variable.position); });
        for (const TFunction &function : module->program.functions)
            if (function.body) add(function.name, function.position);
    }
    std::string text;
    for (const auto &[name, location] : lines)
        text += name + " " + location + "\n";
    return text;
}

} // namespace fenncc
