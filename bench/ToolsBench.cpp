#include "tests/tools/TemporaryFolder.h"
#include "tools/common/CoeTable.h"
#include "tools/common/Files.h"
#include "tools/common/Text.h"

#include <benchmark/benchmark.h>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

// Measures how long the command-line tools take for a ROM of 16K words, including their start. Limit: 20 ms.
constexpr int RomWords = 0x4000;

static std::vector<std::uint16_t> Code() {
    std::vector<std::uint16_t> words(RomWords);
    for (int i = 0; i < RomWords; ++i)
        words[i] = i * 7 & 0x3FFF;
    return words;
}

// Runs the command repeatedly. Its arguments must not contain spaces.
static void Run(benchmark::State &state, std::string_view command) {
    std::vector<std::string> parts;
    while (!command.empty())
        parts.emplace_back(TakeWord(command));
    std::vector<char *> arguments;
    for (std::string &part : parts)
        arguments.push_back(part.data());
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t quiet;
    posix_spawn_file_actions_init(&quiet);
    posix_spawn_file_actions_addopen(&quiet, 1, "/dev/null", O_WRONLY, 0);
    for (auto _ : state) {
        pid_t program = 0;
        int status = -1;
        if (posix_spawn(&program, arguments[0], &quiet, nullptr, arguments.data(), environ) != 0 ||
            waitpid(program, &status, 0) != program || status != 0) {
            state.SkipWithError("the program failed");
            break;
        }
    }
    posix_spawn_file_actions_destroy(&quiet);
}

static void BuildImage(benchmark::State &state) {
    TemporaryFolder folder;
    auto words = Code();
    words.insert(words.begin(), {RomWords, RomWords});
    if (!WriteWholeFile(folder / "a.cds", BytesOf(words))) return state.SkipWithError("no code file");
    Run(state, PROGRAM_FOLDER "/generate " + (folder / "a.cds") +
                   " Corvo01 v1.0.0 0 8 0 0 0 0x3FFF 0 0 16384 0 0x3FFF 0 0 0 0 0 0_0 0");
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
    Run(state, (folder / "dasm") + " " + (folder / "a.obj") + " -C Corvo01 -L");
}
BENCHMARK(DisassembleImage)->Unit(benchmark::kMillisecond)->UseRealTime();

BENCHMARK_MAIN();
