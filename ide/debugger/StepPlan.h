#pragma once

#include "ide/debugger/NextStops.h"

#include <functional>
#include <span>

class TDebuggerManager;

// How far a step lets the program go.
struct TStep {
    TStopList Stops;             // none: one instruction
    bool MayMissSources = false; // it may not come to a line whose source is there
};

// Finds that for the step commands, from the place where the program stands.
class TStepPlan {
public:
    // callStack: return addresses, the latest first. The chip takes maxStops breakpoints at once.
    TStepPlan(TDebuggerManager &debugger, TDebugHost &host, int address, std::span<const int16_t> callStack,
              int maxStops)
        : m_Debugger(debugger), m_Host(host), m_Address(address), m_CallStack(callStack),
          m_MaxStops(maxStops) {}

    // A run may have ended in code without source: then the step leads back to the caller.
    // Nothing when the debug tables are missing.
    std::optional<TStep> StepInto(bool afterRun);
    std::optional<TStep> StepOver(bool afterRun);
    TStep StepOut() const;

private:
    std::optional<TStopList> FindStops(bool afterRun, const std::function<int(TStopList &stops)> &find);
    std::optional<uint32_t> Caller() const;
    bool HasSource(uint32_t address) const;
    bool IsCall() const;
    bool IsOneInstruction() const;
    bool IsBeforeMain() const;
    TStep RunTo(const TStopList &stops) const;

    TDebuggerManager &m_Debugger;
    TDebugHost &m_Host;
    int m_Address;
    std::span<const int16_t> m_CallStack;
    int m_MaxStops;
    int m_nStepDepth = -1;
};
