#pragma once

#include "ide/build/BuildHost.h"

class TForm_MainWindow;

// Connects a build to the main window: to its output list, its pages and its messages.
class TWindowBuildHost : public TBuildHost {
public:
    explicit TWindowBuildHost(TForm_MainWindow &window) : m_Window(window) {}

    void ClearOutput() override;
    void AddOutput(const QStringList &lines) override;
    void ShowMessage(const QString &message) override;
    bool SaveWork() override;
    void WhileToolRuns() override;
    bool ConfirmCompiler(const QString &program) override;

private:
    bool ReloadPages();

    TForm_MainWindow &m_Window;
};
