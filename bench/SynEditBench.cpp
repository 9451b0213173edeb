// Measures how long a key press takes in a C source of 50,000 lines, from the key event to the painted text,
// with highlighting and completion. Limit: 16 ms, which is one frame of a 60 Hz screen.
#include "platform/controls/SynCompletionProposal.h"
#include "platform/controls/SynCppSyn.h"
#include "platform/controls/SynEdit.h"

#include <QApplication>
#include <QTest>

#include <benchmark/benchmark.h>

constexpr int Lines = 50000;

static QString Source() {
    static const char *const Body[] = {"/* Reads key %1 and shows it. */",
                                       "void interrupt key%1(void)",
                                       "{",
                                       "    unsigned char state = 0x%1; // pressed",
                                       "    for (i = 0; i < %1; i++)",
                                       "        buffer[i] = table->value + keys.state[%1];",
                                       "    printf(\"key %d\\n\", state);",
                                       "}",
                                       "",
                                       "#define KEY_%1 0x0F"};
    QString text;
    for (int line = 0; line < Lines; ++line)
        text += QString(Body[line % 10]).replace("%1", QString::number(line)) + "\r\n";
    return text;
}

struct TBench {
    TSynEdit Editor;
    TSynCppSyn Highlighter;
    TSynCompletionProposal Completion;

    explicit TBench(int line = Lines / 2) {
        static const QString Text = Source();
        QStringList words;
        for (int i = 0; i < 3000; ++i)
            words.append(QString("value_%1").arg(i));
        Completion.SetItemList(words);
        Completion.AddEditor(&Editor);
        Editor.SetHighlighter(&Highlighter);
        Editor.SetText(Text);
        Editor.resize(780, 780); // fits the offscreen platform's screen
        Editor.show();
        Editor.SetCaretXY({1, line});
        Paint();
    }
    void Paint() { QApplication::processEvents(); }
    void Press(int key, Qt::KeyboardModifiers modifiers = {}) {
        QTest::sendKeyEvent(QTest::Click, &Editor, Qt::Key(key),
                            key < 128 && !modifiers ? QString(QChar(key)) : QString(), modifiers);
        Paint();
    }
};

static void Type(benchmark::State &state) {
    TBench bench(int(state.range(0)));
    int typed = 0;
    for (auto _ : state) {
        bench.Press(++typed % 60 ? 'a' + typed % 26 : int(Qt::Key_Return));
        if (bench.Completion.IsOpen()) bench.Completion.CancelCompletion();
    }
}
BENCHMARK(Type)->Arg(1)->Arg(Lines / 2)->Arg(Lines)->Unit(benchmark::kMillisecond);

static void TypeWithListOpen(benchmark::State &state) {
    TBench bench;
    for (auto _ : state) {
        state.PauseTiming();
        bench.Completion.CancelCompletion();
        bench.Press(' ');
        bench.Press('v');
        QTest::qWait(130); // waits until the list opens
        if (!bench.Completion.IsOpen()) state.SkipWithError("the list did not open");
        state.ResumeTiming();
        bench.Press('a');
    }
}
BENCHMARK(TypeWithListOpen)->Iterations(10)->Unit(benchmark::kMillisecond);

// Jumps to the end of a text that has just been loaded, so that all its lines have to be highlighted.
static void JumpToEndOfNewText(benchmark::State &state) {
    TBench bench;
    for (auto _ : state) {
        state.PauseTiming();
        bench.Editor.SetText(bench.Editor.Text());
        bench.Paint();
        state.ResumeTiming();
        bench.Press(Qt::Key_End, Qt::ControlModifier);
    }
}
BENCHMARK(JumpToEndOfNewText)->Unit(benchmark::kMillisecond);

static void TypeAndUndo(benchmark::State &state) {
    TBench bench;
    for (auto _ : state) {
        bench.Press('x');
        bench.Press('Z', Qt::ControlModifier);
    }
}
BENCHMARK(TypeAndUndo)->Unit(benchmark::kMillisecond);

static void TypeIntoColumn(benchmark::State &state) {
    TBench bench;
    for (int i = 0; i < state.range(0); ++i)
        QTest::sendKeyEvent(QTest::Click, &bench.Editor, Qt::Key_Down, QString(),
                            Qt::AltModifier | Qt::ShiftModifier);
    bench.Paint();
    for (auto _ : state)
        bench.Press('x');
    if (!bench.Editor.LineText(Lines / 2 + 3).startsWith('x')) state.SkipWithError("not a column");
}
BENCHMARK(TypeIntoColumn)->Arg(50)->Arg(500)->Unit(benchmark::kMillisecond);

int main(int argc, char **argv) {
    benchmark::Initialize(&argc, argv);
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
