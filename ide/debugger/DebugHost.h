#pragma once

#include "ide/debugger/DebugState.h"

#include <QString>

#include <optional>

class TTarget;

// What the debugger, the emulator board and the simulator need from the rest of the IDE. Tests use their
// own implementation.
class TDebugHost {
public:
    virtual ~TDebugHost() = default;

    // Returns true if steps execute single instructions of the listing instead of source lines.
    virtual bool IsListMode() = 0;
    virtual QString GetCompiler() = 0; // the project's compiler: "ASM", "C" or "PICC"; "" without a project
    // Returns the F-plane address of an assembler symbol, or nothing if there is no such symbol.
    virtual std::optional<int> GetSymbolAddress(const QString &name) = 0;
    virtual bool FileExists(const QString &path) = 0;
    virtual TTarget &GetTarget() = 0; // the active target: the board or the simulator

    // Returns true if a stack error has to stop the program, so that the user can be warned.
    virtual bool WarnsOfStackErrors() { return true; }

    // Targets call this every few milliseconds while they wait for the program to stop. ProcessEvents()
    // handles the user's input, so another command can run before it returns: see TDebugTarget.
    virtual void ProcessEvents() = 0;
    virtual void ShowMessage(const QString &message) = 0; // opens a modal window
};
