#pragma once

#include "ide/build/RunProcess.h"

// Rebuilds with the maker's toolchain what the outside C compiler made.
class Hi_Tech {
public:
    static bool ExecuteProcess(const QString &program, const QString &firstArgument,
                               const QString &secondArgument, quint32 &exitCode) {
        return RunProcess(program, firstArgument, secondArgument, exitCode, 50000);
    }
};
