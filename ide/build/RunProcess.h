#pragma once

#include <QStringList>

class TBuildHost;

// That of a tool that gets many files, each in an option of its own: their disk may be slow.
int TimeLimitFor(const QStringList &options, int usualMs);

// Runs a build tool hidden and waits for it. A tool without a folder is one of the program folder. True when
// the tool ended by itself, whatever its exit code; the code is signed, as the tools' own lists of codes are.
// What went wrong is told. Without a time limit of its own the tool has that of the host.
// The output gets what the tool prints.
bool RunProcess(TBuildHost &host, const QString &program, const QStringList &arguments, quint32 &exitCode,
                const QString &workFolder = {}, int timeLimitMs = 0, QByteArray *output = nullptr);
