#pragma once

#include <QString>
#include <QStringList>

#include <functional>

struct TProcessResult {
    enum TEnd { NotStarted, TimedOut, Ended, Crashed } End = NotStarted;
    int ExitCode = -1; // -1 if the program did not end normally
    bool Ran() const { return End == Ended; }
};

// Runs a program without a shell, and waits until it has ended. At the time limit, the program and all
// programs that it has started are killed. "program" must be a path, because PATH is not searched. The
// program's output and error messages are written to "output", or discarded if "output" is null.
// "whileRunning" is called about every 20 ms. If "workFolder" is "", the program runs in the current folder.
TProcessResult RunProgram(const QString &program, const QStringList &arguments, int timeLimitMs,
                          const QString &workFolder = {}, QByteArray *output = nullptr,
                          const std::function<void()> &whileRunning = {});

// Starts a program without waiting for its end. Returns false if it could not be started.
bool StartProgram(const QString &program, const QStringList &arguments, const QString &workFolder = {});

// Searches a folder for a program, and returns its path, or "" if there is no such program. Ignores case, and
// finds the program with or without the extension ".exe".
QString FindProgram(const QString &folder, const QString &name);
