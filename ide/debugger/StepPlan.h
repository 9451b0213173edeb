#pragma once

#include "ide/debugger/NextStops.h"

#include <set>
#include <span>

class TDebuggerManager;
struct SimRegisterState;

// How far a step lets the program go.
struct TStep {
    TStopList Stops;                     // none: one instruction
    bool MayMissSources = false;         // it may not come to a line whose source is there
    std::optional<int> ReturnCount = {}; // as TTarget::Run takes it
};

// Finds that for the step commands, from the place where the program stands.
class TStepPlan {
public:
    // callStack: return addresses, the latest first. The chip takes maxStops breakpoints at once.
    TStepPlan(TDebuggerManager &debugger, TDebugHost &host, int address, std::span<const int16_t> callStack,
              int maxStops);

    // A run may have ended in code without source: then the step leads back to the caller.
    TStep StepInto(bool afterRun);
    TStep StepOver(bool afterRun);
    TStep StepOut() const;

private:
    TStopList FindStops(bool afterRun, bool intoCalls);
    std::optional<int> CallerLevel() const; // in the call stack
    bool IsOneInstruction() const;
    bool IsBeforeMain() const;
    TStep RunTo(const TStopList &stops, std::optional<int> returnCount = {}) const;

    TDebuggerManager &m_Debugger;
    TNextStops &m_Next;
    TDebugHost &m_Host;
    int m_Address;
    std::span<const int16_t> m_CallStack;
    int m_MaxStops;
};

// A step command. In a C source it takes as many steps as lead out of the line, or until the program comes to
// an address a second time.
class TStepCommand {
public:
    // After a run the first step may lead back to code with a source.
    TStepCommand(TDebuggerManager &debugger, TDebugHost &host, TDebugState command, bool afterRun,
                 int maxStops)
        : m_Debugger(debugger), m_Host(host), m_Command(command), m_bAfterRun(afterRun),
          m_MaxStops(maxStops) {}

    // From where the program stands. Nothing: the command is done, which it never is at first.
    std::optional<TStep> NextStep();
    void Run(const TStep &step);

private:
    bool CheckDone(int address);
    bool IsAstray(const SimRegisterState &state) const;

    TDebuggerManager &m_Debugger;
    TDebugHost &m_Host;
    const TDebugState m_Command;
    bool m_bAfterRun;
    const int m_MaxStops;
    std::set<int> m_Addresses;   // where its steps have begun
    int m_nOpenCalls = 0;        // when the first one began
    bool m_bInstruction = false; // the last one was a single instruction
    QString m_File;              // the C source with the line
    int m_Line = 0;
};
