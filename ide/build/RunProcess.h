#pragma once

#include <QStringList>

class TBuildHost;

// Returns the time limit for a tool: usualMs, or longer if the options name many files, because these files
// may be on a slow disk.
int TimeLimitFor(const QStringList &options, int usualMs);

// Runs a build tool without a window, and waits until it has ended. Returns true if the tool has ended by
// itself, whatever its exit code. Otherwise, shows a message and returns false.
// program: a path, or the name of a tool in the program folder
// exitCode: receives the exit code, which is a signed number: int(exitCode) is -3 if the tool has returned -3
// timeLimitMs: 0 for the time limit of the host
// output: receives everything that the tool prints
bool RunProcess(TBuildHost &host, const QString &program, const QStringList &arguments, quint32 &exitCode,
                const QString &workFolder = {}, int timeLimitMs = 0, QByteArray *output = nullptr);
