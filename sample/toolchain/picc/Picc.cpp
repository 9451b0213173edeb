#include "sample/toolchain/picc/Picc.h"

#include <algorithm>
#include <cstdio>

#include "sample/toolchain/c/Parser.h"
#include "sample/toolchain/c/Preprocessor.h"
#include "sample/toolchain/picc/DebugFiles.h"
#include "sample/toolchain/picc/RuntimeLibrary.h"
#include "sample/toolchain/picc/Unit.h"
#include "tools/common/Files.h"
#include "tools/common/Numbers.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

namespace fenncc {

namespace {

struct TArguments {
    std::vector<std::string> inputs, options;

    // Returns the value after an option, such as "16F883" for "--chip=16F883", or "" if the option is
    // missing. If the option occurs several times, the last value is used.
    std::string Value(std::string_view option) const {
        std::string value;
        for (const std::string &word : options)
            if (word.starts_with(option)) value = word.substr(option.size());
        std::erase(value, '"');
        return value;
    }
    void Add(std::string_view word) {
        if (!word.empty()) (word[0] == '-' ? options : inputs).emplace_back(word);
    }
};

// Adds the arguments of a command file. Each line is one argument, and may end with " \".
void ReadCommandFile(const std::string &path, TArguments &arguments) {
    const auto text = ReadWholeFile(path);
    if (!text) throw std::runtime_error("cannot read \"" + path + "\"");
    for (std::string_view line : LinesOf(*text)) {
        line = Trimmed(line);
        if (line.ends_with(" \\") || line == "\\") line.remove_suffix(1);
        arguments.Add(Trimmed(line));
    }
}

// Reads the memory sizes of a chip from a file. The file has a section such as "[16F883]" for each chip,
// which contains "ROM=size" and "RAM=first-last" in hexadecimal.
TChipMemory ReadChip(const std::string &path, const std::string &chip) {
    TChipMemory memory;
    bool isChip = false;
    const std::string text = ReadWholeFile(path).value_or("");
    for (std::string_view line : LinesOf(text)) {
        line = Trimmed(line);
        if (line.starts_with('[')) isChip = SameText(line, "[" + chip + "]");
        const auto dash = std::min(line.find('-'), line.size());
        if (isChip && line.starts_with("ROM=")) {
            memory.romSize = static_cast<int>(ReadDigits(line.substr(4), 16).value_or(0));
        } else if (isChip && line.starts_with("RAM=") && dash < line.size()) {
            memory.ramStart = static_cast<int>(ReadDigits(line.substr(4, dash - 4), 16).value_or(0));
            memory.ramEnd = static_cast<int>(ReadDigits(line.substr(dash + 1), 16).value_or(0));
        }
    }
    if (memory.romSize <= 0 || memory.romSize > 0x2000)
        throw std::runtime_error("no memory sizes for chip \"" + chip + "\" in \"" + path + "\"");
    return memory;
}

class TPicc {
public:
    TPicc(const TArguments &arguments, const std::string &folder)
        : m_Arguments(arguments), m_Folder(folder) {}
    int Run();

private:
    TModule &NewModule(const std::string &path);
    void ReadInput(const std::string &path);
    void ReadSource(const std::string &path);
    void Compile(const TUnit &unit, TModule &module);
    void Link();
    void Write(std::string_view extension, std::string_view content) { WriteTo(Output(extension), content); }
    void WriteTo(const std::string &path, std::string_view content);
    // Returns the path of the output file with this extension. The first source file determines its name.
    std::string Output(std::string_view extension) const {
        return JoinPath(m_OutputFolder, BareNameOf(m_Arguments.inputs[0])).append(extension);
    }
    int Errors() const {
        int errors = 0;
        for (const TModule &module : m_Modules)
            errors += module.messages.errors;
        return errors;
    }

    const TArguments &m_Arguments;
    const std::string m_Folder;
    std::string m_OutputFolder, m_Summary;
    std::deque<TModule> m_Modules; // the sources, followed by the modules that they may need
    std::vector<::TMember> m_Units, m_LibraryUnits;
    bool m_Failed = false;
};

void TPicc::WriteTo(const std::string &path, std::string_view content) {
    if (WriteWholeFile(path, content)) return;
    std::fprintf(stderr, "cannot write \"%s\"\n", path.c_str());
    m_Failed = true;
}

TModule &TPicc::NewModule(const std::string &path) {
    TModule &module = m_Modules.emplace_back();
    TMessages &messages = module.messages;
    messages.files = {path};
    if (const auto format = m_Arguments.Value("--errformat="); !format.empty()) messages.errorFormat = format;
    if (const auto format = m_Arguments.Value("--warnformat="); !format.empty())
        messages.warningFormat = format;
    module.program.name = Format("%zu", m_Modules.size());
    module.program.isBanked = true;
    module.program.interrupts = {TImage::InterruptEntry};
    return module;
}

void TPicc::Compile(const TUnit &unit, TModule &module) {
    module.messages.files = unit.files;
    TParser(unit.tokens, module.messages, module.program).Run();
    if (module.messages.errors == 0) module.code = Generate(module.program);
}

void TPicc::ReadSource(const std::string &path) {
    TModule &module = NewModule(path);
    std::vector<std::string> folders;
    for (const std::string &option : m_Arguments.options)
        if (option.starts_with("-I")) folders.push_back(WithSlashes(option.substr(2)));
    folders.push_back(JoinPath(m_Folder, "include"));
    try {
        TPreprocessor preprocessor(module.messages, folders);
        for (const std::string &option : m_Arguments.options)
            if (option.starts_with("-D")) preprocessor.Define(option.substr(2));
        preprocessor.Define("_" + m_Arguments.Value("--chip="));
        TUnit unit;
        unit.tokens = preprocessor.Read(path);
        unit.files = module.messages.files;
        Compile(unit, module);
        m_Units.push_back({BareNameOf(path) + ".p1", WriteUnit(unit)});
        if (module.messages.errors == 0)
            WriteTo(JoinPath(m_OutputFolder, m_Units.back().name), m_Units.back().content);
    } catch (const TCompileError &error) {
        module.messages.Error(error);
    }
}

void TPicc::ReadInput(const std::string &path) {
    if (SameText(ExtensionOf(path), ".c")) return ReadSource(path);
    const std::string text = ReadWholeFile(path).value_or("");
    const auto members = ReadUnitLibrary(text);
    if (members) {
        m_LibraryUnits.insert(m_LibraryUnits.end(), members->begin(), members->end());
    } else if (const auto unit = ReadUnit(text)) {
        m_Units.push_back({FileNameOf(path), text});
        Compile(*unit, NewModule(path));
    } else {
        NewModule(path).messages.Error({{0, 1}, "file is neither a C source file nor a compiled file"});
    }
}

void TPicc::Link() {
    const std::size_t sources = m_Modules.size();
    for (const ::TMember &member : m_LibraryUnits) {
        TModule &module = NewModule(member.name);
        module.isFromLibrary = true;
        if (const auto unit = ReadUnit(member.content))
            Compile(*unit, module);
        else
            module.messages.Error({{0, 1}, "file is not a compiled file"});
    }
    TInstructions instructions;
    const std::string data = JoinPath(m_Folder, "dat");
    if (!instructions.Load(data, "Corvo09") || !ReadRuntimeLibrary(JoinPath(m_Folder, "lib"), m_Modules))
        throw std::runtime_error("incomplete compiler installation in \"" + m_Folder + "\"");
    const TChipMemory memory = ReadChip(JoinPath(data, "picc.ini"), m_Arguments.Value("--chip="));
    if (Errors() > 0) return;

    TImage image(instructions, memory);
    image.Build(m_Modules, sources);
    if (Errors() > 0) return;
    const int ramSize = memory.ramEnd + 1 - memory.ramStart;
    m_Summary =
        Format("Memory Summary:\n    Program space   %5d of %5d words\n    Data space      %5d of %5d "
               "bytes\n",
               image.UsedRom(), memory.romSize, image.UsedRam(), ramSize);
    Write(".hex", HexFile(image));
    Write(".hxl", CellMap(image));
    Write(".sdb", TypesAndVariables(image));
    Write(".sym", Symbols(image));
    Write(".lst", Listing(image));
    WriteTo(JoinPath(m_OutputFolder, "startup.as"), StartupSource(image));
    WriteTo(JoinPath(m_OutputFolder, "startup.lst"), StartupListing(image));
    if (const std::string path = m_Arguments.Value("-M"); !path.empty())
        WriteTo(WithSlashes(path), Map(image));
    if (const std::string path = m_Arguments.Value("--cr="); !path.empty())
        WriteTo(WithSlashes(path), CrossReference(image));
}

int TPicc::Run() {
    m_OutputFolder = WithSlashes(m_Arguments.Value("--outdir="));
    for (const char *extension : {".hex", ".hxl", ".sdb", ".sym", ".lst", ".lpp"})
        std::remove(Output(extension).c_str());
    for (const std::string &input : m_Arguments.inputs)
        ReadInput(WithSlashes(input));
    if (Errors() == 0) {
        m_Units.insert(m_Units.end(), m_LibraryUnits.begin(), m_LibraryUnits.end());
        if (m_Arguments.Value("--output=") == "lpp")
            Write(".lpp", WriteUnitLibrary(m_Units));
        else
            Link();
    }
    std::string messages;
    for (const TModule &module : m_Modules)
        messages += module.messages.text;
    messages += m_Summary;
    if (const std::string path = m_Arguments.Value("-e"); !path.empty())
        WriteTo(WithSlashes(path), messages);
    else
        std::fputs(messages.c_str(), stdout);
    return m_Failed || Errors() > 0 ? 1 : 0;
}

} // namespace

int RunPicc(const std::vector<std::string> &words, const std::string &folder) {
    TArguments arguments;
    for (const std::string &word : words)
        if (word.starts_with('@'))
            ReadCommandFile(word.substr(1), arguments);
        else
            arguments.Add(word);
    if (arguments.inputs.empty()) {
        std::fputs("no source file specified\n", stderr);
        return 2;
    }
    return TPicc(arguments, folder).Run();
}

} // namespace fenncc
