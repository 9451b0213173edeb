#pragma once

#include "ide/debugger/DebugHost.h"

class TForm_MainWindow;

// The main window as the debugger and the simulator see it.
class TWindowDebugHost : public TDebugHost {
public:
    explicit TWindowDebugHost(TForm_MainWindow &window) : m_Window(window) {}

    bool IsListMode() override;
    QString GetCompiler() override;
    std::optional<int> GetSymbolAddress(const QString &name) override;
    bool FileExists(const QString &path) override;
    TTarget &GetTarget() override;
    bool WarnsOfStackErrors() override;
    void ProcessEvents() override;
    void Tell(const QString &message) override;
    bool Ask(const QString &question) override;
    void ResetTarget() override;

private:
    TForm_MainWindow &m_Window;
};
