#include "ide/build/BuildEngine.h"
#include "ide/build/BuildHost.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/UiProcess.h"
#include "ide/picc/PiccOptions.h"
#include "ide/project/ProjectManager.h"
#include "platform/Files.h"

#include <benchmark/benchmark.h>

#include <QCoreApplication>
#include <QDir>
#include <QTemporaryDir>

#include <cstdlib>

// A build of 200 sources, and its tools alone, run one after another from a shell. Limit: a tenth more.

namespace {

struct THost : TBuildHost {
    void ClearOutput() override {}
    void AddOutput(const QStringList &) override {}
    void Tell(const QString &) override {}
    bool SaveWork() override { return true; }
    void WhileToolRuns() override {}
    bool MayRun(const QString &) override { return true; }
};

class TLargeProject {
public:
    TLargeProject() {
        qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
        IsReady = m_Chip.Load(TChipProperty::FilePath("Corvo01"));
        m_Project.m_ProjectFolder = Folder.path();
        m_Project.m_ProjectName = "Large.prj";
        m_Project.m_ChipType = "Corvo01";
        m_Project.m_Compiler = "ASM";
        for (int i = 0; i < 200; ++i) {
            const QString name = QString("part%1.asm").arg(i);
            const QByteArray text = "        .include \"Corvo01.inc\"\n" +
                                    QString("part%1: movlw 1\n        ret\n").arg(i).toLatin1();
            IsReady = IsReady && WriteFile(Folder.filePath(name), text);
            m_Project.AddFile(name);
        }
    }

    bool Build() {
        THost host;
        return TBuildEngine(host, m_Project, m_Chip, m_Ui).BuildProject();
    }

    TBuildInputs Inputs() const { return InputsOf(m_Project, m_Chip, m_Ui); }

    // The same tool runs; the command files are there already.
    QString Script() {
        const QString tools = PROGRAM_FOLDER "/Library/CHIPLIB/";
        const TToolOptions options(m_Project, m_Chip, m_Ui);
        QString script;
        auto add = [&](const QString &tool, const QStringList &lines) {
            const QString file = Folder.filePath(QString("options%1").arg(m_Files++));
            IsReady = IsReady && WriteFile(file, (lines.join("\r\n") + "\r\n").toUtf8());
            script += tools + tool + " --collectivefile " + file + "\n";
        };
        for (const QString &entry : m_Project.m_AsmFiles) {
            const TBuildSource source = options.Source(entry);
            add("Fennasm", options.Assembler(source, source.Path));
        }
        add("Fennlink", options.Linker());
        const QString file = Folder.filePath("listings");
        IsReady = IsReady && WriteFile(file, options.Listwright().join("\n").toUtf8());
        script += PROGRAM_FOLDER "/Listwright " + file + "\n";
        script += PROGRAM_FOLDER "/generate '" + options.Generate(m_Project.m_ConfigValue) + "'\n";
        return script;
    }

    QTemporaryDir Folder;
    bool IsReady = false;

private:
    TProjectManager m_Project;
    TChipProperty m_Chip;
    TUiProcess m_Ui;
    int m_Files = 0;
};

} // namespace

static void BuildProject(benchmark::State &state) {
    TLargeProject project;
    for (auto _ : state)
        if (!project.IsReady || !project.Build()) return state.SkipWithError("the build failed");
}
BENCHMARK(BuildProject)->Unit(benchmark::kMillisecond)->UseRealTime();

static void RunToolsFromShell(benchmark::State &state) {
    TLargeProject project;
    const QString script = project.Folder.filePath("build.sh");
    if (!QDir(project.Folder.path()).mkdir("DEBUGFILE") || !WriteFile(script, project.Script().toUtf8()))
        return state.SkipWithError("no script");
    const std::string command = "sh -e " + script.toStdString();
    for (auto _ : state)
        if (!project.IsReady || std::system(command.c_str()) != 0)
            return state.SkipWithError("a tool failed");
}
BENCHMARK(RunToolsFromShell)->Unit(benchmark::kMillisecond)->UseRealTime();

// Asked before every run and step. Limit: 5 ms.
static void AskForChanges(benchmark::State &state) {
    const TLargeProject project;
    TInputWatch watch;
    watch.Build(project.Inputs());
    for (auto _ : state)
        if (!project.IsReady || watch.HaveChanged(project.Inputs())) return state.SkipWithError("a change");
}
BENCHMARK(AskForChanges)->Unit(benchmark::kMillisecond);

int main(int count, char **arguments) {
    QCoreApplication application(count, arguments);
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
