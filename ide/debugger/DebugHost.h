#pragma once

#include "ide/debugger/DebugState.h"

#include <QString>

#include <optional>

class TTarget;

// What the debugger's cores and the simulator ask of the IDE around them.
class TDebugHost {
public:
    virtual ~TDebugHost() = default;

    virtual bool IsListMode() = 0;     // the user debugs with the list file, else with the source files
    virtual QString GetCompiler() = 0; // of the project: "ASM", "C" or "PICC"
    virtual std::optional<int> GetSymbolAddress(const QString &name) = 0; // in the F-plane
    virtual bool FileExists(const QString &path) = 0;
    virtual TTarget &GetTarget() = 0; // on which the program runs now: the board or the simulator

    virtual bool WarnsOfStackErrors() { return true; }

    virtual void ProcessEvents() = 0;                     // called about every 10 ms of a simulated run
    virtual void ShowMessage(const QString &message) = 0; // in a modal window
};
