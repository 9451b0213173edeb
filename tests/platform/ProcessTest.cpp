#include "platform/Process.h"
#include "platform/Files.h"
#include "tests/Printers.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTemporaryDir>
#include <QTimer>

#include <csignal>

TEST(RunProgram, ReportsHowTheProgramEnded) {
    QByteArray output;
    EXPECT_EQ(RunProgram("/no/such/program", {}, 1000).End, TProcessResult::NotStarted);
    EXPECT_EQ(RunProgram("", {}, 1000).End, TProcessResult::NotStarted);
    EXPECT_EQ(RunProgram("sh", {}, 1000).End, TProcessResult::NotStarted);
    EXPECT_EQ(RunProgram("/bin/sh", {"-c", "exit 259"}, 5000).ExitCode, 3);
    EXPECT_EQ(RunProgram("/bin/sh", {"-c", "kill -9 $$"}, 5000).End, TProcessResult::Crashed);

    TProcessResult result = RunProgram("/bin/echo", {"a b", "$HOME"}, 5000, {}, &output);
    EXPECT_TRUE(result.Ran());
    EXPECT_EQ(output, "a b $HOME\n");
    RunProgram("/bin/pwd", {}, 5000, "/usr", &output);
    EXPECT_EQ(output, "/usr\n");

    EXPECT_TRUE(StartProgram("/bin/true", {}));
    EXPECT_FALSE(StartProgram("/no/such/program", {}));
}

TEST(RunProgram, KeepsTheStartOfEndlessOutput) {
    QByteArray output;
    EXPECT_EQ(RunProgram("/usr/bin/yes", {}, 300, {}, &output).End, TProcessResult::TimedOut);
    EXPECT_TRUE(output.startsWith("y\ny\n"));
    EXPECT_LE(output.size(), 16 << 20);
    const QStringList silent{"-c", "exec >&- 2>&-; sleep 0.1; exit 4"};
    EXPECT_EQ(RunProgram("/bin/sh", silent, 20000, {}, &output).ExitCode, 4);
    EXPECT_EQ(output, "");
}

TEST(RunProgram, KeepsTheOutputThatArrivesDuringTheCallback) {
    int count = 1;
    char name[] = "test", *arguments = name;
    const QCoreApplication application(count, &arguments);
    const auto handleEvents = [] {
        QEventLoop loop;
        QTimer::singleShot(500, &loop, &QEventLoop::quit);
        loop.exec();
    };
    QByteArray output;
    RunProgram("/bin/sh", {"-c", "sleep 0.2; echo Error:"}, 20000, {}, &output, handleEvents);
    EXPECT_EQ(output, "Error:\n");
}

TEST(RunProgram, KillsChildProcessesAtTheTimeLimit) {
    QElapsedTimer clock;
    clock.start();
    QByteArray output;
    EXPECT_EQ(RunProgram("/bin/sh", {"-c", "sleep 100 & echo $!; wait"}, 300, {}, &output).End,
              TProcessResult::TimedOut);
    EXPECT_LT(clock.elapsed(), 20000);
    int child = output.trimmed().toInt();
    ASSERT_GT(child, 0);
    // A killed process ends a moment later, and may remain as a zombie (state Z) for some time.
    const auto ended = [&] {
        const QByteArray state = ReadFile(QString("/proc/%1/stat").arg(child)).value_or(QByteArray());
        return state.isEmpty() || state.contains(") Z");
    };
    while (!ended() && clock.elapsed() < 20000)
        ;
    EXPECT_TRUE(ended());
}

TEST(FindProgram, FindsProgramsWithAndWithoutExe) {
    QTemporaryDir folder;
    ASSERT_TRUE(WriteFile(folder.filePath("Fennasm"), ""));
    ASSERT_TRUE(WriteFile(folder.filePath("fennlink.exe"), ""));
    EXPECT_EQ(FindProgram(folder.path(), "fennasm.exe"), folder.filePath("Fennasm"));
    EXPECT_EQ(FindProgram(folder.path(), "Fennlink"), folder.filePath("fennlink.exe"));
    EXPECT_EQ(FindProgram(folder.path(), "Fenncc"), "");
}
