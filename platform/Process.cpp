#include "platform/Process.h"

#include "platform/Paths.h"

#include <QDeadlineTimer>
#include <QFileInfo>
#include <QProcess>

#include <algorithm>
#include <csignal>
#include <unistd.h>

// Returns false if the program is still running at the time limit. Only the first 16 MB of its output are
// kept, so that a program that never stops writing does not fill the memory.
static bool WaitUntilEnded(QProcess &process, int timeLimitMs, QByteArray *output,
                           const std::function<void()> &whileRunning) {
    constexpr qsizetype maxOutput = 16 << 20;
    if (output) output->clear();
    const auto readOutput = [&] {
        if (output) *output += process.readAll().left(maxOutput - output->size());
    };
    QDeadlineTimer limit(timeLimitMs);
    while (process.state() != QProcess::NotRunning && !limit.hasExpired()) {
        const auto left = static_cast<int>(limit.remainingTime());
        const int wait = whileRunning ? std::min(left, 20) : left;
        if (output)
            process.waitForReadyRead(wait);
        else
            process.waitForFinished(wait);
        readOutput();
        if (whileRunning && process.state() != QProcess::NotRunning) whileRunning();
    }
    // The process may have ended while whileRunning() was handling Qt events.
    readOutput();
    return process.state() == QProcess::NotRunning;
}

TProcessResult RunProgram(const QString &program, const QStringList &arguments, int timeLimitMs,
                          const QString &workFolder, QByteArray *output,
                          const std::function<void()> &whileRunning) {
    if (program.isEmpty()) return {};
    QProcess process;
    process.setProcessChannelMode(QProcess::MergedChannels);
    process.setStandardInputFile(QProcess::nullDevice());
    if (!output) process.setStandardOutputFile(QProcess::nullDevice());
    process.setWorkingDirectory(workFolder);
    // The program gets its own process group, so that its child processes can be killed, too.
    process.setChildProcessModifier([] { ::setpgid(0, 0); });
    // The absolute path is needed, because the system would search for a bare name in PATH.
    process.start(QFileInfo(program).absoluteFilePath(), arguments);
    if (!process.waitForStarted()) return {};

    auto group = static_cast<pid_t>(process.processId());
    bool inTime = WaitUntilEnded(process, timeLimitMs, output, whileRunning);
    if (!inTime) {
        ::kill(-group, SIGKILL);
        process.waitForFinished();
        return {TProcessResult::TimedOut, -1};
    }
    if (process.exitStatus() == QProcess::CrashExit) return {TProcessResult::Crashed, -1};
    return {TProcessResult::Ended, process.exitCode()};
}

QString FindProgram(const QString &folder, const QString &name) {
    QString bare = name.endsWith(".exe", Qt::CaseInsensitive) ? name.chopped(4) : name;
    for (const QString &candidate : {name, bare, bare + ".exe"}) {
        QString path = FindFile(JoinPath(folder, candidate));
        if (QFileInfo(path).isFile()) return path;
    }
    return {};
}

bool StartProgram(const QString &program, const QStringList &arguments, const QString &workFolder) {
    return !program.isEmpty() &&
           QProcess::startDetached(QFileInfo(program).absoluteFilePath(), arguments, workFolder);
}
