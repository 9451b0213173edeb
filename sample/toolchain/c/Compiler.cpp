#include "sample/toolchain/c/Compiler.h"

#include <cstdio>

#include "sample/toolchain/ChipFile.h"
#include "sample/toolchain/c/AssemblerSource.h"
#include "sample/toolchain/c/Generator.h"
#include "sample/toolchain/c/Parser.h"
#include "sample/toolchain/c/Preprocessor.h"
#include "tools/common/Disassembly.h"
#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

using namespace fenncc;

namespace {

// Returns the project folder and the folders of all "-I" options. An option may name several
// folders: "-I first;second".
std::vector<std::string> IncludeFolders(const TToolArguments &options) {
    std::vector<std::string> folders = {options.Value("--project-dir")};
    if (const auto lists = options.values.find("-I"); lists != options.values.end())
        for (const std::string &list : lists->second)
            for (std::size_t start = 0, end = 0; end != list.npos; start = end + 1) {
                end = list.find(';', start);
                folders.push_back(WithSlashes(list.substr(start, end - start)));
            }
    folders.push_back(JoinPath(options.toolFolder, "Include"));
    return folders;
}

} // namespace

int Compile(const TToolArguments &options) {
    if (options.inputs.empty()) return std::fputs("no source file specified\n", stderr), 2;
    const std::string input = WithSlashes(options.inputs.back());
    const std::string found = FindInFolder(options.Value("--project-dir"), input);
    const std::string source = found.empty() ? input : found;

    TMessages messages;
    messages.files = {source};
    std::string assembler;
    try {
        TPreprocessor preprocessor(messages, IncludeFolders(options));
        if (const auto definitions = options.values.find("-D"); definitions != options.values.end())
            for (const std::string &definition : definitions->second)
                preprocessor.Define(definition);
        // Projects for the external C compiler name the chip with "-c", and all other projects with "--cpu".
        const std::string chip = options.Value(options.Has("-c") ? "-c" : "--cpu");
        TProgram program;
        program.isBanked = HasPagedWords(chip); // chips with paged words also have four RAM banks
        if (program.isBanked || options.Has("-c")) preprocessor.Define("_" + chip);
        for (const TInterrupt &interrupt :
             ReadChipFile(FindInFolder(options.toolFolder, chip + "_FalxXX.CFG")).interrupts)
            program.interrupts.push_back(interrupt.entry);
        TParser(preprocessor.Read(source), messages, program).Run();
        if (messages.errors == 0) assembler = AssemblerSource(program, Generate(program), messages.files);
    } catch (const TCompileError &error) {
        messages.Error(error);
    }

    std::string errorFile = WithSlashes(options.Value("-e"));
    if (errorFile.empty()) errorFile = WithExtension(source, ".CERR");
    const std::string output =
        options.Has("-o") ? WithSlashes(options.Value("-o")) : WithExtension(errorFile, ".s");
    std::remove(output.c_str());
    bool written = WriteWholeFile(errorFile, messages.text);
    if (messages.errors == 0) written &= WriteWholeFile(output, assembler);
    if (!written) std::fprintf(stderr, "cannot write \"%s\"\n", errorFile.c_str());
    return written && messages.errors == 0 ? 0 : 1;
}
