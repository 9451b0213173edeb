#include "platform/Process.h"

#include "platform/Paths.h"

#include <QFileInfo>
#include <QProcess>

#include <csignal>
#include <unistd.h>

TProcessResult RunProgram(const QString &program, const QStringList &arguments, int timeLimitMs,
                          const QString &workFolder, QByteArray *output) {
    QProcess process;
    process.setProcessChannelMode(QProcess::MergedChannels);
    process.setStandardInputFile(QProcess::nullDevice());
    if (!output) process.setStandardOutputFile(QProcess::nullDevice());
    process.setWorkingDirectory(workFolder);
    // A group of its own, so that its children can be ended with it.
    process.setChildProcessModifier([] { ::setpgid(0, 0); });
    // Without a full path the system would look the name up elsewhere.
    process.start(QFileInfo(program).absoluteFilePath(), arguments);
    if (program.isEmpty() || !process.waitForStarted()) return {};

    auto group = static_cast<pid_t>(process.processId());
    bool inTime = process.waitForFinished(timeLimitMs);
    if (!inTime) {
        ::kill(-group, SIGKILL);
        process.waitForFinished();
    }
    if (output) *output = process.readAll();
    if (!inTime) return {TProcessResult::TimedOut, -1};
    if (process.exitStatus() == QProcess::CrashExit) return {TProcessResult::Crashed, -1};
    return {TProcessResult::Ended, process.exitCode()};
}

QString ToolPath(const QString &folder, const QString &name) {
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
