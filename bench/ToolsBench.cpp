#include "tests/tools/Programs.h"
#include "tests/tools/TemporaryFolder.h"
#include "tools/common/CoeTable.h"
#include "tools/common/Files.h"

#include <benchmark/benchmark.h>

// A ROM of 16K words, from the start of the program to its end. Limit: 20 ms.
constexpr int RomWords = 0x4000;

static std::vector<std::uint16_t> Code() {
    std::vector<std::uint16_t> words(RomWords);
    for (int i = 0; i < RomWords; ++i)
        words[i] = i * 7 & 0x3FFF;
    return words;
}

static void Run(benchmark::State &state, const std::string &program, const std::string &arguments) {
    for (auto _ : state)
        if (RunProgram(program, arguments).ExitCode != 0) return state.SkipWithError("the program failed");
}

static void BuildImage(benchmark::State &state) {
    TemporaryFolder folder;
    auto words = Code();
    words.insert(words.begin(), {RomWords, RomWords});
    if (!WriteWholeFile(folder / "a.cds", BytesOf(words))) return state.SkipWithError("no code file");
    Run(state, "generate",
        "'" + (folder / "a.cds") + "' Corvo01 v1.0.0 0 8 0 0 0 0x3FFF 0 0 16384 0 0x3FFF 0 0 0 0 0 0_0 0");
}
BENCHMARK(BuildImage)->Unit(benchmark::kMillisecond)->UseRealTime();

static void DisassembleImage(benchmark::State &state) {
    TemporaryFolder folder;
    const TCoeTable table = {{"NOP", TCoeKind::None, 0, 0, 0},
                             {"BTFSC", TCoeKind::TwoSplitAt7, 0x1800, 0x7F, 0x380},
                             {"GOTO", TCoeKind::Address, 0x2800, 0x7FF, 0}};
    std::filesystem::create_symlink(PROGRAM_FOLDER "/dasm", folder / "dasm");
    if (!WriteWholeFile(folder / "Corvo01.COE", WriteCoeTable(table)) ||
        !WriteWholeFile(folder / "a.obj", BytesOf(Code())))
        return state.SkipWithError("no image");
    Run(state, folder / "dasm", "'" + (folder / "a.obj") + "' -C Corvo01 -L");
}
BENCHMARK(DisassembleImage)->Unit(benchmark::kMillisecond)->UseRealTime();

BENCHMARK_MAIN();
