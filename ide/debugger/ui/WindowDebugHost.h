#pragma once

#include "ide/debugger/DebugHost.h"
#include "ide/debugger/MemoryAccess.h"

class TForm_MainWindow;

// Connects the debugger, the board and the simulator to the main window.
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
    void ShowMessage(const QString &message) override;

private:
    TForm_MainWindow &m_Window;
};

// Writes values that the user has edited into the active target.
class TWindowMemoryAccess : public TMemoryAccess {
public:
    explicit TWindowMemoryAccess(TForm_MainWindow &window) : m_Window(window) {}
    bool IsStopped() const override;
    void WriteMemory(TMemoryPlane plane, int address, const QByteArray &bytes) override;
    void UpdateViews() override;

private:
    TForm_MainWindow &m_Window;
};
