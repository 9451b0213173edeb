#pragma once

#include <QString>

#include <functional>

// Runs a tool. "arguments" contains all arguments, separated by spaces. An argument that contains spaces must
// be in double quotes. The other parameters are those of RunProgram().
// Returns 0 if the tool has ended within the time limit, with any exit code; 1 if it did not start; 2 if it
// was killed at the time limit, together with all programs that it had started.
int RunToolThroughCmd(const QString &program, const QString &arguments, int timeLimitMs,
                      const QString &workFolder = {}, QByteArray *output = nullptr,
                      const std::function<void()> &whileRunning = {});
