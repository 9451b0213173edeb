#pragma once

#include <QString>

// Runs a build tool hidden and waits for it. A tool without a folder is one of the program folder. An empty
// argument is left out. True when the tool ended by itself, whatever its exit code; the code is signed, as
// the tools' own lists of codes are. What went wrong is shown.
bool RunProcess(const QString &program, const QString &firstArgument, const QString &secondArgument,
                quint32 &exitCode, int timeLimitMs = 10000);
