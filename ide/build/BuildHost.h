#pragma once

#include <QStringList>

// The functions that a build needs from its caller, for example to show messages. TWindowBuildHost implements
// them for the main window.
class TBuildHost {
public:
    virtual ~TBuildHost() = default;

    virtual void ClearOutput() = 0;
    virtual void AddOutput(const QStringList &lines) = 0;
    virtual void ShowMessage(const QString &message) = 0; // in a modal window
    // Saves the open pages, the settings and the project, so that the tools read what the user sees. Returns
    // false if the build must not start, because a page could not be saved or the user has cancelled.
    virtual bool SaveWork() = 0;
    virtual void WhileToolRuns() = 0; // called about every 20 ms
    // Asks the user before an unknown compiler runs, because the project may come from another person and
    // contain the path of any program. Returns false if the compiler must not run.
    virtual bool ConfirmCompiler(const QString &program) = 0;

    int ToolTimeLimitMs = 10000; // for each run of a tool; extended if the tool reads many files
};
