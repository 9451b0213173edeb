// Debugging in the main window, with a program of 16384 words and every panel in view:
// - a step, from the key press to the painted window, takes less than 16 ms;
// - Go keeps nine tenths of the speed that bench_simulator shows;
// - Pause answers within a tenth of a second.
#include "bench/ArithmeticLoop.h"
#include "ide/build/BuildCommands.h"
#include "ide/debugger/DebugCommands.h"
#include "ide/debugger/DebugTarget.h"
#include "ide/debugger/SourceCommands.h"
#include "ide/editor/Editor.h"
#include "ide/project/ProjectCommands.h"
#include "ide/shell/Forms.h"
#include "ide/shell/MainWindow.h"
#include "platform/Files.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QTemporaryDir>
#include <QTest>

#include <benchmark/benchmark.h>

constexpr int Words = 16384;

// The project with the products of its last build.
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

class TSession {
    TProgram m_Program;
    std::vector<std::unique_ptr<QWidget>> m_Forms; // made after the window, and there until it is gone

public:
    TSession() {
        m_Forms = CreateForms();
        Window.resize(1900, 1000);
        Window.show();
        if (!QTest::qWaitForWindowActive(&Window) ||
            !Window.Projects->NewOrOpenProject(true, m_Program.ProjectFile(), {}, {}, {}))
            qFatal("cannot open the project");
        Window.Source->UpdateBreakpoint();
        Window.LastBuild.CodeSize = Words;
        Window.Build->NoteInputs();
        Window.Debug->BuildAndDownloadToSimulator();
        Window.PageControl_WIP->setCurrentWidget(Window.TabSheet_ICEStatusStack);
    }

    void Press(Qt::Key key) {
        QTest::keyClick(&Window, key);
        QCoreApplication::processEvents();
    }
    int PC() { return Window.Target->InUse().GetRegisterState().PC; }

    TForm_MainWindow Window;
};

static void Step(benchmark::State &state, Qt::Key key) {
    TSession session;
    for (auto _ : state) {
        const int from = session.PC();
        session.Press(key);
        if (session.PC() == from) return state.SkipWithError("made no step");
    }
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

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QTemporaryDir home; // the window leaves its settings in its program folder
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
