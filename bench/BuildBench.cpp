#include "bench/LargeProject.h"
#include "ide/build/BuildEngine.h"
#include "ide/build/BuildHost.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/UiProcess.h"
#include "ide/picc/PiccOptions.h"

#include <benchmark/benchmark.h>

#include <QCoreApplication>

#include <cstdlib>

// Compares a build in the IDE with a shell script that runs the same tools. Limits: the build may take at
// most 10% longer than the script. With four times as many sources, it may take at most four times as long.

namespace {

struct THost : TBuildHost {
    void ClearOutput() override {}
    void AddOutput(const QStringList &) override {}
    void ShowMessage(const QString &) override {}
    bool SaveWork() override { return true; }
    void WhileToolRuns() override {}
    bool ConfirmCompiler(const QString &) override { return true; }
};

// A project for a benchmark with two arguments: the language (1: C, 0: assembler) and the number of sources.
class TBuild : public TLargeProject {
public:
    explicit TBuild(const benchmark::State &state)
        : TLargeProject(state.range(0) ? "C" : "ASM", int(state.range(1))) {
        IsReady = m_Chip.Load(TChipProperty::FilePath("Corvo01"));
    }

    bool Build() {
        THost host;
        return TBuildEngine(host, Project, m_Chip, m_Ui).BuildProject();
    }

    TBuildInputs Inputs() const { return InputsOf(Project, m_Chip, m_Ui); }

    // Writes the command files for the tools, and returns a shell script that runs the same tools as Build().
    QString Script() {
        const QString tools = PROGRAM_FOLDER "/Library/CHIPLIB/";
        const TToolOptions options(Project, m_Chip, m_Ui);
        QString script;
        auto add = [&](const QString &tool, const QStringList &lines) {
            const QString file = Folder.filePath(QString("options%1").arg(m_Files++));
            IsReady = IsReady && WriteFile(file, (lines.join("\r\n") + "\r\n").toUtf8());
            script += tools + tool + " --collectivefile " + file + "\n";
        };
        for (const TBuildSource &source : options.Sources(Project.m_CFiles)) {
            add("Fenncc", options.Compiler(source));
            add("Fennasm", options.Assembler(source, source.Product(".s")));
        }
        for (const TBuildSource &source : options.Sources(Project.m_AsmFiles))
            add("Fennasm", options.Assembler(source, source.Path));
        add("Fennlink", options.Linker());
        const QString file = Folder.filePath("listings");
        IsReady = IsReady && WriteFile(file, options.Listwright().join("\n").toUtf8());
        script += PROGRAM_FOLDER "/Listwright " + file + "\n";
        script += PROGRAM_FOLDER "/generate '" + options.Generate(Project.m_ConfigValue) + "'\n";
        return script;
    }

    bool IsReady = false;

private:
    TChipProperty m_Chip;
    TUiProcess m_Ui;
    int m_Files = 0;
};

void Sizes(benchmark::internal::Benchmark *benchmark) {
    benchmark->ArgNames({"C", "sources"})->ArgsProduct({{0, 1}, {50, 200}});
}

} // namespace

static void BuildProject(benchmark::State &state) {
    TBuild project(state);
    for (auto _ : state)
        if (!project.IsReady || !project.Build()) return state.SkipWithError("the build failed");
}
BENCHMARK(BuildProject)->Apply(Sizes)->Unit(benchmark::kMillisecond)->UseRealTime();

static void RunToolsFromShell(benchmark::State &state) {
    TBuild project(state);
    const QString script = project.Folder.filePath("build.sh");
    if (!QDir(project.Folder.path()).mkdir("DEBUGFILE") || !WriteFile(script, project.Script().toUtf8()))
        return state.SkipWithError("no script");
    const std::string command = "sh -e " + script.toStdString();
    for (auto _ : state)
        if (!project.IsReady || std::system(command.c_str()) != 0)
            return state.SkipWithError("a tool failed");
}
BENCHMARK(RunToolsFromShell)->Apply(Sizes)->Unit(benchmark::kMillisecond)->UseRealTime();

// Measures how long it takes to check whether a source has changed. The IDE does this before every run and
// step. Limit: 5 ms.
static void AskForChanges(benchmark::State &state) {
    const TBuild project(state);
    TBuildInputTracker tracker;
    tracker.RecordBuild(project.Inputs());
    for (auto _ : state)
        if (!project.IsReady || tracker.HaveChanged(project.Inputs())) return state.SkipWithError("a change");
}
BENCHMARK(AskForChanges)->Apply(Sizes)->Unit(benchmark::kMillisecond);

int main(int count, char **arguments) {
    qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
    QCoreApplication application(count, arguments);
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
