#include "ide/picc/ToolRuns.h"

#include "platform/Paths.h"
#include "platform/Process.h"

#include <QProcess>

int RunToolThroughCmd(const QString &program, const QString &arguments, int timeLimitMs,
                      const QString &workFolder, QByteArray *output,
                      const std::function<void()> &whileRunning) {
    switch (RunProgram(FindProgram(ProgramFolder(), program), QProcess::splitCommand(arguments), timeLimitMs,
                       workFolder, output, whileRunning)
                .End) {
    case TProcessResult::NotStarted:
        return 1;
    case TProcessResult::TimedOut:
        return 2;
    default:
        return 0;
    }
}
