#pragma once

#include <QString>

#include <functional>

// Runs a tool with a ready-made argument text, in which double quotes keep blanks together. 0 the tool ended
// within the time limit, whatever its exit code; 1 it did not start; 2 it was ended at the limit with
// everything that it had started. The rest is as for RunProgram.
int RunToolThroughCmd(const QString &program, const QString &arguments, int timeLimitMs,
                      const QString &workFolder = {}, QByteArray *output = nullptr,
                      const std::function<void()> &whileRunning = {});
