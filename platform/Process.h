#pragma once

#include <QString>
#include <QStringList>

#include <functional>

// How an outside program ended.
struct TProcessResult {
    enum TEnd { NotStarted, TimedOut, Ended, Crashed } End = NotStarted;
    int ExitCode = -1; // of a program that ended by itself
    bool Ran() const { return End == Ended; }
};

// Runs a program hidden, without a shell, and waits; at the time limit its whole process group is killed.
// A program is named with its path; nothing is searched for. WorkFolder "" is the current folder. The output
// goes to Output when one is given, else nowhere. WhileRunning is called about every 20 ms.
TProcessResult RunProgram(const QString &program, const QStringList &arguments, int timeLimitMs,
                          const QString &workFolder = {}, QByteArray *output = nullptr,
                          const std::function<void()> &whileRunning = {});

// Starts a program that goes on by itself; false when it did not start.
bool StartProgram(const QString &program, const QStringList &arguments, const QString &workFolder = {});

// The program of that name with or without ".exe", in any letter case; "" when the folder has none.
QString ToolPath(const QString &folder, const QString &name);
