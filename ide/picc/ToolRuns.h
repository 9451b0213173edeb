#pragma once

#include <QString>

// Runs a tool with a ready-made argument text, in which double quotes keep blanks together. 0 the tool ended
// within the time limit, whatever its exit code; 1 it did not start; 2 it was ended at the limit with
// everything that it had started. A detached tool is not waited for and gives 0.
int RunToolThroughCmd(const QString &program, const QString &arguments, bool detached, int timeLimitMs);
