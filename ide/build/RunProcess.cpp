#include "ide/build/RunProcess.h"

#include "ide/build/BuildHost.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"
#include "platform/Process.h"

#include <algorithm>

static bool Fail(TBuildHost &host, const QString &text) {
    host.ShowMessage(text);
    return false;
}

int TimeLimitFor(const QStringList &options, int usualMs) {
    constexpr qsizetype fixedOptions = 20; // options that do not name a file
    constexpr qsizetype usualFiles = 20;   // files that a tool can read in the usual time
    return int(usualMs * std::max(options.size() - fixedOptions, usualFiles) / usualFiles);
}

bool RunProcess(TBuildHost &host, const QString &program, const QStringList &arguments, quint32 &exitCode,
                const QString &workFolder, int timeLimitMs, QByteArray *output) {
    if (program.isEmpty()) return Fail(host, "Execute File Name Length == 0");

    const TProcessResult result = RunProgram(FindProgram(ProgramFolder(), program), arguments,
                                             timeLimitMs ? timeLimitMs : host.ToolTimeLimitMs, workFolder,
                                             output, [&] { host.WhileToolRuns(); });
    switch (result.End) {
    case TProcessResult::NotStarted:
        return Fail(host, "Error on CreateProcess()");
    case TProcessResult::TimedOut:
        exitCode = 0;
        ShowMessageBox("Error", "Error !! process will be terminated, when it execution time is too long.\n");
        return false;
    case TProcessResult::Crashed:
        return Fail(host, FileNameOf(program) + " has crashed.");
    case TProcessResult::Ended:
        // The system only returns the lowest byte of the exit code. It is converted back to a signed number.
        exitCode = static_cast<quint32>(static_cast<qint8>(result.ExitCode));
        return true;
    }
    return false;
}
