// Debugs a program of 16384 words in the main window. Limits:
// - A step takes at most 16 ms, from the key press to the painted window, even with many sources.
// - After "Go", the program reaches at least 90% of the speed that bench_simulator measures.
// - "Pause" stops the program within 100 ms.
// - With four times as many sources, it takes at most four times as long to open and build a project.
#include "bench/ArithmeticLoop.h"
#include "bench/LargeProject.h"
#include "ide/build/ui/BuildCommands.h"
#include "ide/debugger/DebugState.h"
#include "ide/debugger/ui/DebugCommands.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/SourceCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/ui/ProjectCommands.h"
#include "ide/shell/ui/Forms.h"
#include "ide/shell/ui/MainWindow.h"
#include "platform/Files.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QTemporaryDir>
#include <QTest>

#include <benchmark/benchmark.h>

constexpr int Words = 16384;

// A project in a temporary folder, with the files that a build would create.
class TProgram {
public:
    TProgram() {
        QString source, lines = "ASM FILE 1 {\n" + m_Folder.filePath("main.asm") + "\n";
        for (int i = 0; i < Words; ++i) {
            source += QString("        %1     ; word %2\n").arg(i <= End ? Program[i] : "NOP").arg(i);
            lines += QString::asprintf("0 %X %X %X\n", i + 1, i, i);
        }
        Write("main.asm", source);
        Write("DEBUGFILE/RunningLight.scd", lines + "}\n");
        Write("DEBUGFILE/RunningLight.dlst", ListingText(Words));
        QFile::copy(SOURCE_FOLDER "/sample/projects/RunningLight/RunningLight.prj", ProjectFile());
    }
    QString ProjectFile() const { return m_Folder.filePath("RunningLight.prj"); }

private:
    void Write(const QString &name, const QString &text) {
        const QString path = m_Folder.filePath(name);
        if (!QDir().mkpath(QFileInfo(path).path()) || !WriteFile(path, text.toUtf8()))
            qFatal("cannot write %s", qPrintable(path));
    }
    QTemporaryDir m_Folder;
};

class TIde {
    std::vector<std::unique_ptr<QWidget>> m_Forms; // declared before the window, to be deleted after it

public:
    TIde() {
        m_Forms = CreateForms();
        Window.resize(1900, 1000);
        Window.show();
        if (!QTest::qWaitForWindowActive(&Window)) qFatal("no window");
    }

    void Open(const QString &projectFile) {
        if (!Window.Projects->NewOrOpenProject(true, projectFile, {}, {}, {}))
            qFatal("cannot open the project");
        QCoreApplication::processEvents();
    }
    void Press(Qt::Key key) {
        QTest::keyClick(&Window, key);
        QCoreApplication::processEvents();
    }
    int PC() { return Window.Target->Active().GetRegisterState().PC; }

    TForm_MainWindow Window;
};

class TSession : public TIde {
    TProgram m_Program;

public:
    TSession() {
        Open(m_Program.ProjectFile());
        Window.Source->UpdateBreakpoint();
        Window.LastBuild.CodeSize = Words;
        Window.Build->RecordInputs();
        Window.Debug->BuildAndDownloadToSimulator();
        Window.PageControl_WIP->setCurrentWidget(Window.TabSheet_ICEStatusStack);
    }
};

static void MakeSteps(benchmark::State &state, TIde &ide, Qt::Key key) {
    for (auto _ : state) {
        const int from = ide.PC();
        ide.Press(key);
        if (ide.PC() == from) return state.SkipWithError("made no step");
    }
}

static void Step(benchmark::State &state, Qt::Key key) {
    TSession session;
    MakeSteps(state, session, key);
}
BENCHMARK_CAPTURE(Step, StepInto, Qt::Key_F6)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Step, StepOver, Qt::Key_F7)->Unit(benchmark::kMillisecond);

static void Go(benchmark::State &state) {
    TSession session;
    session.Window.Pages.GetEditor()->GotoLine(End + 1);
    session.Window.MainMenu_DebugInsertRemoveBreakPoint->trigger();
    for (auto _ : state) {
        session.Press(Qt::Key_F9);
        session.Press(Qt::Key_F5);
        if (session.PC() != End) return state.SkipWithError("missed the breakpoint");
    }
    state.SetItemsProcessed(state.iterations() * Instructions);
}
BENCHMARK(Go)->Unit(benchmark::kMillisecond);

static void Pause(benchmark::State &state) {
    TSession session;
    for (auto _ : state) {
        session.Press(Qt::Key_F9);
        QElapsedTimer sincePause;
        QTimer::singleShot(50, &session.Window, [&] {
            sincePause.start();
            session.Press(Qt::Key_F4);
        });
        session.Press(Qt::Key_F5);
        state.SetIterationTime(double(sincePause.nsecsElapsed()) / 1e9);
    }
}
BENCHMARK(Pause)->UseManualTime()->Unit(benchmark::kMillisecond);

// ---- projects with many sources

class TLargeSession : public TIde {
public:
    explicit TLargeSession(const benchmark::State &state)
        : Project(state.range(0) ? "C" : "ASM", int(state.range(1))) {
        Open(Project.Project.ProjectFile());
    }
    TLargeProject Project;
};

static void Sizes(benchmark::internal::Benchmark *benchmark) {
    benchmark->ArgNames({"C", "sources"})->ArgsProduct({{0, 1}, {50, 200}})->Unit(benchmark::kMillisecond);
}

static void OpenLarge(benchmark::State &state) {
    TLargeSession session(state);
    for (auto _ : state) {
        state.PauseTiming();
        session.Window.Projects->CloseProjectWithoutSave();
        state.ResumeTiming();
        session.Open(session.Project.Project.ProjectFile());
    }
}
BENCHMARK(OpenLarge)->Apply(Sizes);

static void BuildLarge(benchmark::State &state) {
    TLargeSession session(state);
    for (auto _ : state) {
        session.Press(Qt::Key_F10);
        if (!TargetState.HasProgram()) return state.SkipWithError("the build failed");
    }
}
BENCHMARK(BuildLarge)->Apply(Sizes)->UseRealTime();

static void StepLarge(benchmark::State &state) {
    TLargeSession session(state);
    session.Press(Qt::Key_F10);
    MakeSteps(state, session, Qt::Key_F7);
}
BENCHMARK(StepLarge)->Apply(Sizes);

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QTemporaryDir home; // a separate program folder, because the IDE writes its settings there
    for (const QFileInfo &entry : QDir(PROGRAM_FOLDER).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot))
        if (entry.suffix() != "ini")
            QFile::link(entry.filePath(), home.filePath(entry.fileName()));
        else if (entry.fileName() != "default.ini")
            QFile::copy(entry.filePath(), home.filePath(entry.fileName()));
    qputenv("ZENTRA_HOME", home.path().toUtf8());
    QApplication application(argc, argv);
    QIcon::setThemeSearchPaths({"/usr/share/icons"});
    QIcon::setThemeName("breeze");
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
