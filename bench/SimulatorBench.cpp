#include "bench/ArithmeticLoop.h"
#include "ide/debugger/DebugHost.h"
#include "ide/debugger/LSTObject.h"
#include "ide/emulator/Simulator.h"
#include "platform/Files.h"

#include <QTemporaryDir>

#include <benchmark/benchmark.h>

// An arithmetic loop on the instruction simulator with breakpoints set. At least 120 million instructions a
// second.

static TLSTObject Listing() {
    QTemporaryDir folder;
    const QString text = ListingText();
    const QString path = folder.filePath("loop.dlst");
    TLSTObject listing;
    if (WriteFile(path, text.toUtf8())) listing.LoadFromFile(path);
    return listing;
}

class TBenchHost : public TDebugHost {
public:
    explicit TBenchHost(TDebugState state) : m_State(state) {}
    TDebugState GetDebugState() override { return m_State; }
    bool IsListMode() override { return false; }
    QString GetCompiler() override { return "C"; }
    std::optional<int> GetSymbolAddress(const QString &) override { return {}; }
    bool FileExists(const QString &) override { return true; }
    TTarget &GetTarget() override { std::abort(); }
    void ProcessEvents() override {}
    void Tell(const QString &) override {}
    bool Ask(const QString &) override { return false; }
    void ResetTarget() override {}

private:
    TDebugState m_State;
};

static void Run(benchmark::State &state, TDebugState debugState) {
    TBenchHost host(debugState);
    TSimulator simulator(host);
    simulator.SetLSTObject(Listing());
    for (int address : {End, 0x100, 0x200, 0x300})
        simulator.AddBreakpoint(address);
    for (auto _ : state) {
        simulator.Reset();
        simulator.Run();
        if (simulator.GetRegisterState().PC != End) return state.SkipWithError("missed the breakpoint");
    }
    state.SetItemsProcessed(state.iterations() * Instructions);
}
BENCHMARK_CAPTURE(Run, Go, dsGo)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Run, RunToCursor, dsRunToCursor)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
