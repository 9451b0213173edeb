#pragma once

#include "ide/build/BuildHost.h"

// Lets a test build without a window, and records the output and the messages.
class TQuietBuildHost : public TBuildHost {
public:
    void ClearOutput() override { Output.clear(); }
    void AddOutput(const QStringList &lines) override { Output += lines; }
    void ShowMessage(const QString &message) override { Messages += message; }
    bool SaveWork() override { return CanSave; }
    void WhileToolRuns() override { ++WaitCount; }
    bool ConfirmCompiler(const QString &program) override { return program != ForbiddenCompiler; }

    QStringList Output, Messages;
    QString ForbiddenCompiler;
    bool CanSave = true;
    int WaitCount = 0;
};
