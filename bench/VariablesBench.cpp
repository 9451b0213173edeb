// Shows a table of 5,000 C variables. Limits: 100 ms for loading the table, and 16 ms (one frame of a 60 Hz
// screen) for the update after each stop of the program. With four times as many assembler sources, showing
// their symbols may take at most four times as long.
#include "ide/variables/EQUWatchVirtualTreeView.h"
#include "ide/variables/Variable.h"
#include "platform/Files.h"
#include "platform/controls/VirtualStringTree.h"

#include <QApplication>
#include <QDir>
#include <QTemporaryDir>
#include <benchmark/benchmark.h>

namespace {

struct TVariableTable {
    TVariableTable() {
        QString table = "*GLOBAL_FILE:main.c\n";
        for (int i = 0; i < 1000; ++i)
            table += QString("a%1 int 2 %2\nb%1 char 1 %2\nc%1 long 4 %2\nd%1 int* 1 %2\n"
                             "e%1 struct 3 %2 0 {\nx int 2 0\ny BYTE 1 2\n}\n")
                         .arg(i)
                         .arg(i % 500, 0, 16);
        Path = Folder.filePath("a.cfn");
        if (!WriteFile(Path, table.toLatin1())) std::abort();
        Tree.resize(600, 400);
        Tree.show();
        Variables.SetPlanes({{{{0, 0x80}, {0, 0x80}, {0, 0x80}, {0, 0x80}}}}, Image, Image);
    }

    QTemporaryDir Folder;
    QString Path;
    TVirtualStringTree Tree;
    std::array<uint8_t, 512> Image{};
    TVariable Variables{Tree.Nodes};
};

void Load(benchmark::State &state) {
    TVariableTable table;
    for (auto _ : state) {
        table.Variables.LoadFromFile(table.Path, {});
        QCoreApplication::processEvents();
    }
}
BENCHMARK(Load)->Unit(benchmark::kMillisecond);

void Refresh(benchmark::State &state) {
    TVariableTable table;
    table.Variables.LoadFromFile(table.Path, {});
    for (auto _ : state) {
        for (uint8_t &byte : table.Image)
            ++byte;
        table.Variables.UpdateDataText();
        QCoreApplication::processEvents();
    }
}
BENCHMARK(Refresh)->Unit(benchmark::kMillisecond);

// Writes symbol tables for each source. They contain 25 registers that all sources share, and 100 symbols
// that only this source has.
void WriteTables(const QTemporaryDir &folder, const QStringList &sources) {
    if (!QDir(folder.path()).mkdir("DEBUGFILE")) std::abort();
    for (const QString &source : sources) {
        QByteArray equ = "\n\n", ram = equ;
        for (int i = 0; i < 25; ++i)
            equ += QString::asprintf("%5d register%-16d %04Xh %6d %6d FP0   \n", i, i, i, 0, 0).toLatin1();
        for (int i = 0; i < 100; ++i)
            ram += QString::asprintf("%5d %s_%-16d %04Xh FP0       \n", 1, qPrintable(source), i, 32 + i)
                       .toLatin1();
        const QString stem = folder.filePath("DEBUGFILE/" + source);
        if (!WriteFile(stem + ".equ", equ) || !WriteFile(stem + ".ram", ram)) std::abort();
    }
}

void Symbols(benchmark::State &state) {
    QStringList sources;
    for (int i = 0; i < state.range(0); ++i)
        sources << QString("source%1").arg(i);
    QTemporaryDir folder;
    WriteTables(folder, sources);
    TVirtualStringTree tree;
    tree.show();
    TEQUWatchVirtualTreeView view;
    view.SetVirtualStringTree(&tree.Nodes);
    for (auto _ : state) {
        view.LoadSymbols(TEQUWatchVirtualTreeView::ReadSymbols(folder.path(), sources, {}), 0);
        view.SyncWatchedSymbols();
        QCoreApplication::processEvents();
    }
}
BENCHMARK(Symbols)->Arg(50)->Arg(200)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
