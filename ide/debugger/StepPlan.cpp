#include "ide/debugger/StepPlan.h"

#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/Target.h"
#include "platform/Paths.h"

#include <algorithm>
#include <tuple>

bool TStepPlan::HasSource(uint32_t address) const {
    const SCD *line = m_Debugger.GetSCDObject().FindAddress(address);
    return line && m_Host.FileExists(line->strFullName);
}

bool TStepPlan::IsCall() const {
    const QString mnemonic = m_Debugger.GetLSTObject().GetOPCodeName(m_Address);
    return mnemonic == "CALL" || mnemonic == "LCALL";
}

// The line has no other, and the program stays where sources are.
bool TStepPlan::IsOneInstruction() const {
    const SCD *line = m_Debugger.GetSCDObject().FindAddress(m_Address);
    return line && line->uiFirstAddress == line->uiLastAddress && HasSource(m_Address) &&
           !m_Debugger.NextStops().IsStepOutOfSource(m_Address);
}

// C programs begin with code of the compiler's own. The outside compiler's has a source, others count as a
// line of the C source.
bool TStepPlan::IsBeforeMain() const {
    const TSCDObject &lines = m_Debugger.GetSCDObject();
    return lines.IsJumpToMain(m_Address) ||
           (m_Host.GetCompiler() == "PICC" && m_Address == 0 && lines.GetMainAddress() > 0);
}

std::optional<int> TStepPlan::CallerLevel() const {
    for (size_t level = 0; level < m_CallStack.size() && m_CallStack[level] != 0; ++level) // 0: unused
        if (HasSource(uint16_t(m_CallStack[level]))) return level;
    return {};
}

std::optional<TStopList> TStepPlan::FindStops(bool afterRun, bool intoCalls,
                                              const std::function<int(TStopList &stops)> &find) {
    if (m_Address < 0) return TStopList{1};
    TStopList stops;
    const int result = find(stops);
    if (result < 0) return {};
    if (stops.empty() && afterRun)
        if (const auto level = CallerLevel()) stops.push_back(uint16_t(m_CallStack[*level]));
    if (result == 1 && !m_CallStack.empty()) // an interrupt may have come where no source is
        TNextStops::AddStopAddress(uint16_t(m_CallStack[CallerLevel().value_or(0)]), stops);
    const bool isLost = stops.empty() && !HasSource(m_Address);
    if (m_Host.GetCompiler() != "ASM" && (isLost || int(stops.size()) > m_MaxStops)) {
        stops.clear();
        m_Debugger.NextStops().GetNextSourceCodeAddressBySimulator(m_Address, stops, intoCalls);
    }
    return stops;
}

TStep TStepPlan::RunTo(const TStopList &stops, std::optional<int> returns) const {
    return {stops, std::any_of(stops.begin(), stops.end(), [this](auto stop) { return !HasSource(stop); }),
            returns};
}

std::optional<TStep> TStepPlan::StepInto(bool afterRun) {
    if (m_Host.IsListMode()) return TStep();
    if (IsBeforeMain()) return RunTo({uint32_t(m_Debugger.GetSCDObject().GetMainAddress())});
    TNextStops &next = m_Debugger.NextStops();
    auto stops = FindStops(afterRun, true, [&](TStopList &found) {
        const int result = next.GetNextSourceCodeAddress(m_Address, found);
        if (result == 0) m_Debugger.TraceStep(m_Address, found);
        return result;
    });
    if (!stops) return {};
    if (IsOneInstruction()) return TStep();
    return stops->empty() ? TStep{{}, next.IsStepOutOfSource(m_Address)} : RunTo(*stops);
}

std::optional<TStep> TStepPlan::StepOver(bool afterRun) {
    const uint32_t behind = m_Address + 1;
    if (m_Host.IsListMode()) return IsCall() ? TStep{{behind}, false, 0} : TStep();
    if (IsBeforeMain()) return RunTo({uint32_t(m_Debugger.GetSCDObject().GetMainAddress())});
    const bool leadsBack = afterRun && !HasSource(m_Address);
    if (!leadsBack && m_Host.GetCompiler() == "ASM") return IsCall() ? RunTo({behind}, 0) : TStep();

    auto stops = FindStops(afterRun, false, [this](TStopList &found) {
        return m_Debugger.NextStops().GetNextSourceCodeAddressWithoutCall(m_Address, found, true);
    });
    if (!stops) return {};
    if (!IsCall() && IsOneInstruction()) return TStep();
    if (IsCall() && stops->empty()) stops->push_back(behind);
    return stops->empty() ? TStep() : RunTo(*stops, 0);
}

TStep TStepPlan::StepOut() const {
    const auto level = m_Host.IsListMode() ? std::nullopt : CallerLevel();
    if (!level) return {};
    return {{uint16_t(m_CallStack[*level])}, m_Host.GetCompiler() != "PICC", *level + 1};
}

// ---- The command

bool TStepCommand::IsDone(int address) {
    const SCD *line = m_Debugger.GetSCDObject().FindAddress(address);
    const bool isFirst = m_Addresses.empty(), isNew = m_Addresses.insert(address).second;
    if (!isFirst) return !isNew || !line || line->uiLine != m_Line || line->strFullName != m_File;
    const bool hasLine = line && line->IsInC() && m_Command != dsStepOut && !m_Host.IsListMode() &&
                         !m_Debugger.GetSCDObject().IsJumpToMain(address);
    if (hasLine) std::tie(m_File, m_Line) = std::tie(line->strFullName, line->uiLine);
    return false;
}

// An interrupt came with the instruction, or has ended in code without source.
bool TStepCommand::IsAstray(const SimRegisterState &state) const {
    if (m_Command == dsStepOver && state.OpenCalls() > m_nOpenCalls) return true;
    const TSCDObject &lines = m_Debugger.GetSCDObject();
    return !m_Host.IsListMode() && lines.FindAddress(*m_Addresses.begin()) && !lines.FindAddress(state.PC);
}

std::optional<TStep> TStepCommand::NextStep() {
    const SimRegisterState state = m_Host.GetTarget().GetRegisterState();
    TStepPlan plan(m_Debugger, m_Host, state.PC, state.Stack, m_MaxStops);
    if (m_Addresses.empty()) m_nOpenCalls = state.OpenCalls();
    if (std::exchange(m_bInstruction, false) && IsAstray(state))
        if (const TStep back = plan.StepOut(); !back.Stops.empty()) return back;
    if (IsDone(state.PC)) return {};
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
        target.Run(step.Stops, step.Returns);
}
