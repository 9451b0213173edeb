#include "bench/ArithmeticLoop.h"
#include "ide/debugger/DebugHost.h"
#include "ide/debugger/LSTObject.h"
#include "ide/emulator/Simulator.h"
#include "platform/Files.h"

#include <QTemporaryDir>

#include <benchmark/benchmark.h>

#include <random>

// Runs two programs on the simulator, with breakpoints. Limits: at least 250 million instructions per second
// for the short arithmetic loop, and 200 million for the long program with mixed instructions.

// The long program consists of 1,900 random instructions, so that the processor's branch prediction does not
// work well. Two nested counters run these instructions 256 * 256 times.
constexpr int MixedEnd = 1899;
static QString MixedListing() {
    static const char *const kinds[] = {
        "MOVLW k",  "MOVLW k",   "MOVWF f",   "MOVWF f",   "MOVWF f",   "MOVFW f",    "MOVFW f",
        "MOVFW f",  "ADDWF f,d", "SUBWF f,d", "ANDWF f,d", "IORWF f,d", "XORWF f,d",  "INCF f,d",
        "DECF f,d", "RLF f,d",   "RRF f,d",   "SWAPF f,d", "COMF f,d",  "ADDLW k",    "ANDLW k",
        "CLRF f",   "BCF f,b",   "BSF f,b",   "BTFSC f,b", "BTFSS f,b", "INCFSZ f,d", "CALL s",
    };
    std::minstd_rand random(1);
    const auto below = [&](int end) { return "0x" + QString::number(random() % end, 16); };
    QStringList program;
    while (program.size() < MixedEnd - 5)
        program << QString(kinds[random() % std::size(kinds)])
                       .replace('f', "0x" + QString::number(0x20 + random() % 64, 16))
                       .replace(",d", "," + below(2))
                       .replace(",b", "," + below(8))
                       .replace('k', below(256))
                       .replace('s', "0x" + QString::number(MixedEnd + 1, 16));
    program << "NOP"
            << "DECFSZ 0x70,0x1"
            << "GOTO 0x0"
            << "DECFSZ 0x71,0x1"
            << "GOTO 0x0"
            << "GOTO 0x0" // the run stops here
            << "RET";     // the subroutine
    QString text;
    for (int i = 0; i < program.size(); ++i)
        text += QString::asprintf("%06X: 0000  %s\n", i, qPrintable(program[i]));
    return text;
}

static TLSTObject ReadListing(const QString &text) {
    QTemporaryDir folder;
    const QString path = folder.filePath("program.dlst");
    TLSTObject listing;
    if (WriteFile(path, text.toUtf8())) listing.LoadFromFile(path);
    return listing;
}

class TBenchHost : public TDebugHost {
public:
    bool IsListMode() override { return false; }
    QString GetCompiler() override { return "C"; }
    std::optional<int> GetSymbolAddress(const QString &) override { return {}; }
    bool FileExists(const QString &) override { return true; }
    TTarget &GetTarget() override { std::abort(); }
    void ProcessEvents() override {}
    void ShowMessage(const QString &) override {}
};

static void Run(benchmark::State &state, const QString &listing, int end, int64_t instructions) {
    TBenchHost host;
    TSimulator simulator(host);
    simulator.SetLSTObject(ReadListing(listing));
    for (auto _ : state) {
        simulator.Reset();
        simulator.Run({uint32_t(end), 0x1100, 0x1200, 0x1300});
        if (simulator.GetRegisterState().PC != end) return state.SkipWithError("missed the breakpoint");
    }
    state.SetItemsProcessed(state.iterations() * instructions);
}
BENCHMARK_CAPTURE(Run, Loop, ListingText(), End, Instructions)->Unit(benchmark::kMillisecond);
// The number of instructions is approximate: it includes skipped instructions, but not the subroutine's RET.
BENCHMARK_CAPTURE(Run, Mixed, MixedListing(), MixedEnd, int64_t(MixedEnd) * 65536)
    ->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
