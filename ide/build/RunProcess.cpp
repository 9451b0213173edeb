#include "ide/build/RunProcess.h"

#include "ide/texts/Multilanguage.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"
#include "platform/Process.h"

static bool Fail(const QString &caption, const QString &text) {
    ShowMessageBox(caption, text);
    return false;
}

bool RunProcess(const QString &program, const QString &firstArgument, const QString &secondArgument,
                quint32 &exitCode, int timeLimitMs) {
    QString notice = GetLangMessage(g_iLanguage, txNotice);
    if (program.isEmpty()) return Fail(notice, "Execute File Name Length == 0");

    QStringList arguments{firstArgument, secondArgument};
    arguments.removeAll(QString());
    TProcessResult result = RunProgram(ToolPath(ProgramFolder(), program), arguments, timeLimitMs);
    switch (result.End) {
    case TProcessResult::NotStarted:
        return Fail(notice, "Error on CreateProcess()");
    case TProcessResult::TimedOut:
        exitCode = 0;
        return Fail("Error", "Error !! process will be terminated, when it execution time is too long.\n");
    case TProcessResult::Crashed:
        return false;
    case TProcessResult::Ended:
        // The system hands back the lowest byte alone.
        exitCode = static_cast<quint32>(static_cast<qint8>(result.ExitCode));
        return true;
    }
    return false;
}
