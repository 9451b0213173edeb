#pragma once

#include "ide/build/RunProcess.h"

// Rebuilds with the maker's toolchain what the outside C compiler made.
class Hi_Tech {
public:
    static bool ExecuteProcess(TBuildHost &host, const QString &program, const QStringList &arguments,
                               quint32 &exitCode) {
        return RunProcess(host, program, arguments, exitCode, {}, 50000);
    }
};
