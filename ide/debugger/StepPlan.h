#pragma once

#include "ide/debugger/NextStops.h"

#include <set>
#include <span>

class TDebuggerManager;
struct SimRegisterState;

// How far the program runs in one step.
struct TStep {
    TStopList Stops; // the program runs to one of these addresses; empty: it executes a single instruction
    // True if the program might never reach a source line. In this case, a timer pauses the program after a
    // few seconds and warns the user.
    bool MayMissSources = false;
    std::optional<int> ReturnCount = {}; // see TTarget::Run()
};

// Decides how far a step runs from the address at which the program is stopped.
class TStepPlan {
public:
    // callStack contains the return addresses, the latest first. maxStops is the number of addresses at which
    // the chip can stop in one run.
    TStepPlan(TDebuggerManager &debugger, TDebugHost &host, int address, std::span<const int16_t> callStack,
              int maxStops);

    // afterRun: true if the last command may have stopped the program in code without source. From such code,
    // the step runs back to the nearest caller whose source file exists.
    TStep StepInto(bool afterRun);
    TStep StepOver(bool afterRun);
    TStep StepOut() const;

private:
    TStopList FindStops(bool afterRun, bool intoCalls);
    // Returns the index in m_CallStack of the nearest caller whose source file exists.
    std::optional<int> CallerLevel() const;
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

// Executes a step command. On a line of a C source file, one command can need several steps: the command ends
// when the program has left the line. It also ends if the program stops at the same address for the second
// time, for example in a loop on a single line.
class TStepCommand {
public:
    // For afterRun and maxStops, see TStepPlan.
    TStepCommand(TDebuggerManager &debugger, TDebugHost &host, TDebugState command, bool afterRun,
                 int maxStops)
        : m_Debugger(debugger), m_Host(host), m_Command(command), m_bAfterRun(afterRun),
          m_MaxStops(maxStops) {}

    // Returns the next step, or nothing if the command has finished. The first call always returns a step.
    std::optional<TStep> NextStep();
    void Run(const TStep &step);

private:
    // Records where the program has stopped. Returns true if the command has finished. Do not call this if an
    // interrupt has diverted the program.
    bool RecordStop(int address);
    bool IsAstray(const SimRegisterState &state) const;

    TDebuggerManager &m_Debugger;
    TDebugHost &m_Host;
    const TDebugState m_Command;
    bool m_bAfterRun;
    const int m_MaxStops;
    std::set<int> m_Addresses;   // the addresses at which steps of this command have begun
    int m_nOpenCalls = 0;        // the number of open calls before the first step
    bool m_bInstruction = false; // true if the last step was a single instruction
    // The command ends when the program has left this C line. If m_File is "", it ends after one step.
    QString m_File;
    int m_Line = 0;
};
