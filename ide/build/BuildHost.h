#pragma once

#include <QStringList>

// What a build needs of the IDE around it.
class TBuildHost {
public:
    virtual ~TBuildHost() = default;

    virtual void ClearOutput() = 0;
    virtual void AddOutput(const QStringList &lines) = 0;
    virtual void ShowMessage(const QString &message) = 0; // in a modal window
    // Pages, settings and project are saved, so that the tools read what the user sees. False stops the
    // build; the reason was told.
    virtual bool SaveWork() = 0;
    virtual void WhileToolRuns() = 0; // called about every 20 ms
    // A compiler that the project names; false when the user does not know it and does not want it to run.
    virtual bool ConfirmCompiler(const QString &program) = 0;

    int ToolTimeLimitMs = 10000;
};
