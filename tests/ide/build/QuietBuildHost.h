#pragma once

#include "ide/build/BuildHost.h"

// A build without a window: what it says is written down.
class TQuietBuildHost : public TBuildHost {
public:
    void ClearOutput() override { Output.clear(); }
    void AddOutput(const QStringList &lines) override { Output += lines; }
    void ShowMessage(const QString &message) override { Told += message; }
    bool SaveWork() override { return IsSaved; }
    void WhileToolRuns() override { ++Waits; }
    bool ConfirmCompiler(const QString &program) override { return program != Forbidden; }

    QStringList Output, Told;
    QString Forbidden;
    bool IsSaved = true;
    int Waits = 0;
};
