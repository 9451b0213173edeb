#include "ide/debugger/LSTObject.h"
#include "ide/debugger/SCDObject.h"
#include "platform/Files.h"

#include <QTemporaryDir>

#include <benchmark/benchmark.h>

// Measures how long it takes to load the debugger's tables, which happens after every build. Limit: 50 ms for
// a table of 50,000 lines.
constexpr int Lines = 50000;

static void Load(benchmark::State &state, const QString &text, const std::function<int(QString)> &load) {
    QTemporaryDir folder;
    const QString path = folder.filePath("table");
    if (!WriteFile(path, text.toUtf8())) return state.SkipWithError("no file");
    for (auto _ : state)
        if (load(path) != Lines) return state.SkipWithError("lines are missing");
}

static void Disassembly(benchmark::State &state) {
    static const char *const instructions[] = {"BTFSC   0x5,0x3", "GOTO    0x12", "MOVLW   0x3F"};
    QString text = "--------------- ROM Code ---------------\n";
    for (int i = 0; i < Lines; ++i)
        text += QString::asprintf("%06X: 1A05  %s\n", i, instructions[i % 3]);
    Load(state, text, [](const QString &path) {
        TLSTObject listing;
        listing.LoadFromFile(path);
        return int(listing.GetCount());
    });
}
BENCHMARK(Disassembly)->Unit(benchmark::kMillisecond);

static void AssemblerListing(benchmark::State &state) {
    QString text;
    for (int i = 0; i < Lines; ++i)
        text += QString::asprintf("%06Xr 1  2A05  |     movlw 0x3F ; %d\n", i, i);
    Load(state, text, [](const QString &path) {
        TLSTObject listing;
        listing.LoadFromAsmListFile(path);
        return int(listing.GetCount());
    });
}
BENCHMARK(AssemblerListing)->Unit(benchmark::kMillisecond);

static void SourceLines(benchmark::State &state) {
    QString text = "C FILE 2 {\n/home/me/main.c\n/home/me/keys.c\n";
    for (int i = 0; i < Lines; ++i)
        text += QString::asprintf("%d %08X %08X %08X\n", i % 2, i + 1, i, i);
    Load(state, text + "}\n", [](const QString &path) {
        TSCDObject lines;
        lines.LoadFromFile(path);
        return lines.GetCount();
    });
}
BENCHMARK(SourceLines)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
