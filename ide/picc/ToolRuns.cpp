#include "ide/picc/ToolRuns.h"

#include "platform/Paths.h"
#include "platform/Process.h"

#include <QProcess>

int RunToolThroughCmd(const QString &program, const QString &arguments, bool detached, int timeLimitMs) {
    QString path = ToolPath(ProgramFolder(), program);
    QStringList list = QProcess::splitCommand(arguments);
    if (detached) {
        StartProgram(path, list);
        return 0;
    }
    switch (RunProgram(path, list, timeLimitMs).End) {
    case TProcessResult::NotStarted:
        return 1;
    case TProcessResult::TimedOut:
        return 2;
    default:
        return 0;
    }
}
