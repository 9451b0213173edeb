#include "ide/debugger/StepPlan.h"

#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/Target.h"

#include <algorithm>
#include <tuple>

TStepPlan::TStepPlan(TDebuggerManager &debugger, TDebugHost &host, int address,
                     std::span<const int16_t> callStack, int maxStops)
    : m_Debugger(debugger), m_Next(debugger.NextStops()), m_Host(host), m_Address(address),
      m_CallStack(callStack), m_MaxStops(maxStops) {}

// Returns true if the current line consists of a single instruction, but false if this instruction calls a
// function without source or if the source file is missing.
bool TStepPlan::IsOneInstruction() const {
    const SCD *line = m_Debugger.GetSCDObject().FindAddress(m_Address);
    return line && line->uiFirstAddress == line->uiLastAddress && m_Next.HasSource(m_Address) &&
           !m_Next.IsStepOutOfSource(m_Address);
}

// Returns true if a C program is stopped at address 0, in the startup code that the compiler has added.
// The external compiler provides a source file for this code. Other compilers assign it to a line of the
// C source file.
bool TStepPlan::IsBeforeMain() const {
    const TSCDObject &lines = m_Debugger.GetSCDObject();
    return lines.IsJumpToMain(m_Address) ||
           (m_Host.GetCompiler() == "PICC" && m_Address == 0 && lines.GetMainAddress() > 0);
}

std::optional<int> TStepPlan::CallerLevel() const {
    for (size_t level = 0; level < m_CallStack.size() && m_CallStack[level] != 0; ++level) // 0: unused level
        if (m_Next.HasSource(uint16_t(m_CallStack[level]))) return level;
    return {};
}

TStopList TStepPlan::FindStops(bool afterRun, bool intoCalls) {
    // Addresses from 0x8000 on are negative here. This is only a safeguard, because commands reset the target
    // before they step from an address outside of the program.
    if (m_Address < 0) return {1};
    TStopList stops;
    const bool returns = intoCalls ? m_Next.GetNextSourceCodeAddress(m_Address, stops)
                                   : m_Next.GetNextSourceCodeAddressWithoutCall(m_Address, stops);
    if (intoCalls && !returns) m_Debugger.TraceStep(m_Address, stops);
    if (stops.empty() && afterRun)
        if (const auto level = CallerLevel()) stops.push_back(uint16_t(m_CallStack[*level]));
    // The function may return to code without source, for example after an interrupt in a library. In this
    // case, the step continues to the nearest caller whose source file exists.
    if (returns && !m_CallStack.empty())
        TNextStops::AddStopAddress(uint16_t(m_CallStack[CallerLevel().value_or(0)]), stops);
    const bool isLost = stops.empty() && !m_Next.HasSource(m_Address);
    if (m_Host.GetCompiler() != "ASM" && (isLost || int(stops.size()) > m_MaxStops)) {
        stops.clear();
        m_Next.GetNextSourceCodeAddressBySimulator(m_Address, stops, intoCalls);
    }
    return stops;
}

TStep TStepPlan::RunTo(const TStopList &stops, std::optional<int> returnCount) const {
    const auto hasSource = [this](uint32_t stop) { return m_Next.HasSource(stop); };
    return {stops, !std::ranges::all_of(stops, hasSource), returnCount};
}

TStep TStepPlan::StepInto(bool afterRun) {
    if (m_Host.IsListMode()) return {};
    if (IsBeforeMain()) return RunTo({uint32_t(m_Debugger.GetSCDObject().GetMainAddress())});
    // Call FindStops() even for a single instruction, because it records the beginning of a C switch. The
    // next step needs this.
    const TStopList stops = FindStops(afterRun, true);
    if (IsOneInstruction()) return {};
    return stops.empty() ? TStep{{}, m_Next.IsStepOutOfSource(m_Address)} : RunTo(stops);
}

TStep TStepPlan::StepOver(bool afterRun) {
    const uint32_t afterCall = m_Address + 1;
    const bool isCall = m_Next.IsCall(m_Address);
    if (m_Host.IsListMode()) return isCall ? TStep{{afterCall}, false, 0} : TStep();
    if (IsBeforeMain()) return RunTo({uint32_t(m_Debugger.GetSCDObject().GetMainAddress())});
    const bool leadsBack = afterRun && !m_Next.HasSource(m_Address);
    if (!leadsBack && m_Host.GetCompiler() == "ASM") return isCall ? RunTo({afterCall}, 0) : TStep();

    TStopList stops = FindStops(afterRun, false);
    if (!isCall && IsOneInstruction()) return {};
    if (isCall && stops.empty()) stops.push_back(afterCall);
    return stops.empty() ? TStep() : RunTo(stops, 0);
}

TStep TStepPlan::StepOut() const {
    const auto level = m_Host.IsListMode() ? std::nullopt : CallerLevel();
    if (!level) return {};
    return {{uint16_t(m_CallStack[*level])}, m_Host.GetCompiler() != "PICC", *level + 1};
}

// ---- The command

bool TStepCommand::RecordStop(int address) {
    const SCD *line = m_Debugger.GetSCDObject().FindAddress(address);
    const bool isFirst = m_Addresses.empty();
    const bool isNew = m_Addresses.insert(address).second;
    if (!isFirst) return !isNew || !line || line->uiLine != m_Line || line->strFullName != m_File;
    const bool isStatement = line && line->IsInC() && !m_Debugger.GetSCDObject().IsJumpToMain(address);
    const bool stepsByLine = m_Command != dsStepOut && !m_Host.IsListMode();
    if (isStatement && stepsByLine) std::tie(m_File, m_Line) = std::tie(line->strFullName, line->uiLine);
    return false;
}

// Returns true if an interrupt has diverted the program during the last single instruction. In this case, the
// program is now in the interrupt routine, or in code without source.
bool TStepCommand::IsAstray(const SimRegisterState &state) const {
    if (m_Command == dsStepOver && state.OpenCalls() > m_nOpenCalls) return true;
    const TSCDObject &lines = m_Debugger.GetSCDObject();
    return !m_Host.IsListMode() && lines.FindAddress(*m_Addresses.begin()) && !lines.FindAddress(state.PC);
}

std::optional<TStep> TStepCommand::NextStep() {
    const SimRegisterState state = m_Host.GetTarget().GetRegisterState();
    TStepPlan plan(m_Debugger, m_Host, state.PC, state.Stack, m_MaxStops);
    if (m_Addresses.empty()) m_nOpenCalls = state.OpenCalls();
    const bool wasInstruction = m_bInstruction;
    m_bInstruction = false;
    if (wasInstruction && IsAstray(state)) {
        const TStep back = plan.StepOut();
        if (!back.Stops.empty()) return back;
    }
    if (RecordStop(state.PC)) return {};
    const bool afterRun = std::exchange(m_bAfterRun, false);
    if (m_Command == dsSingleStep) return plan.StepInto(afterRun);
    return m_Command == dsStepOver ? plan.StepOver(afterRun) : plan.StepOut();
}

void TStepCommand::Run(const TStep &step) {
    TTarget &target = m_Host.GetTarget();
    m_bInstruction = step.Stops.empty();
    if (m_bInstruction)
        target.Step();
    else
        target.Run(step.Stops, step.ReturnCount);
}
