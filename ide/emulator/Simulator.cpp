#include "ide/emulator/Simulator.h"

#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugHost.h"
#include "ide/debugger/LSTObject.h"
#include "ide/emulator/ChipCore.h"
#include "platform/Paths.h"

#include <chrono>
#include <map>

void TSimulator::Reset() {
    m_Core.Events |= TCore::Ended;
    m_Core.Reset();
}

static uint16_t StopAtUnknown(TCore &core, uint16_t pc, int, int) {
    core.Events |= TCore::UnknownInstruction;
    return pc;
}

void TSimulator::SetLSTObject(const TLSTObject &listing) {
    m_Core.Events |= TCore::Ended;
    m_Core.ClearProgram();
    static const TInstructionKind unknown{StopAtUnknown};
    const uint32_t size = std::min<uint32_t>(listing.GetCount(), TCore::ProgramSize);
    for (uint32_t address = 0; address < size; ++address) {
        const LST record = listing.GetRecord(address);
        const TInstructionKind *kind = FindInstruction(record.strOPCodeName.toStdString());
        m_Core.SetInstruction(address, kind ? *kind : unknown, record.uiSubCode, record.uiParameter,
                              uint16_t(record.uiOPCode));
    }
}

void TSimulator::SetSCDObject(const TSCDObject &correlation) {
    m_Core.Events |= TCore::Ended;
    m_Correlation = correlation;
}

void TSimulator::SetChipProperty(const TChipProperty &chip, const QString &mappedChip) {
    m_Core.Events |= TCore::Ended;
    ConfigureCore(m_Core, chip, mappedChip);
    m_DPH = m_Core.DPH;
    m_DPL = m_Core.DPL;
    m_FPlaneSize = chip.FPlane1->Size + chip.FPlane2->Size + chip.FPlane3->Size + chip.FPlane4->Size;
    m_RPlaneSize = chip.RPlane->Size;
}

// ---- Where a run stops

void TSimulator::StopAtLines(const std::vector<SCD> &records,
                             const std::function<bool(const SCD &)> &isStop) {
    std::fill(m_Stops.begin(), m_Stops.end(), 0);
    // If several records contain an address, the first record decides whether the address is a stop.
    // Therefore, the first record must be written last.
    for (auto record = records.rbegin(); record != records.rend(); ++record) {
        const uint32_t end = std::min<uint32_t>(record->uiLastAddress, TCore::ProgramSize - 1) + 1;
        if (record->uiFirstAddress < end)
            std::fill(m_Stops.begin() + record->uiFirstAddress, m_Stops.begin() + end, isStop(*record));
    }
}

void TSimulator::StopAtLinesWithSource(const std::function<bool(const SCD &)> &isStop) {
    std::map<QString, bool> exists; // a cache, because a file can have many lines
    StopAtLines(m_Correlation.Records(), [&](const SCD &record) {
        if (!isStop(record)) return false;
        const auto [file, isNew] = exists.try_emplace(record.strFullName);
        if (isNew) file->second = m_Host.FileExists(record.strFullName);
        return file->second;
    });
}

// ---- Run

TSimulator::TStopReason TSimulator::Run(const std::vector<uint32_t> &stops, std::optional<int> returnCount) {
    std::fill(m_Stops.begin(), m_Stops.end(), 0);
    for (uint32_t address : stops)
        if (address < m_Stops.size()) m_Stops[address] = 1;
    return Execute(returnCount);
}

TSimulator::TStopReason TSimulator::Step() {
    std::fill(m_Stops.begin(), m_Stops.end(), 1);
    return Execute();
}

// The program's assembler symbols determine where the table pointer is. C programs have no such symbols, so
// the addresses from the chip's register list are used.
void TSimulator::FindTablePointer() {
    m_Core.DPH = m_Host.GetSymbolAddress("DPH").value_or(m_DPH);
    m_Core.DPL = m_Host.GetSymbolAddress("DPL").value_or(m_DPL);
}

TSimulator::TStopReason TSimulator::Execute(std::optional<int> returnCount) {
    using TClock = std::chrono::steady_clock;
    constexpr auto EventInterval = std::chrono::milliseconds(10);
    constexpr int Slice = 1 << 16; // instructions between two checks of the time; takes less than 1 ms

    FindTablePointer();
    m_Core.Events = 0;
    m_Core.CallDepth = returnCount.value_or(0);
    bool reached = false;
    for (auto lastEvents = TClock::now(); !reached && !m_Core.Events;) {
        int slice = Slice;
        reached = m_Core.Execute(slice, m_Stops, !returnCount);
        // After a stack overflow, the program can continue if the user does not want to be warned.
        if (m_Core.Events == TCore::StackError && !m_Core.StackUnderflow && !m_Host.WarnsOfStackErrors())
            m_Core.Events = 0;
        if (reached || TClock::now() - lastEvents < EventInterval) continue;
        m_Host.ProcessEvents();
        lastEvents = TClock::now();
    }
    const uint8_t events = m_Core.Events;
    if (events & TCore::Ended) return TStopReason::Ended;
    if (events & TCore::StackError) return TStopReason::StackError;
    if (events & TCore::ProgramEnd) return TStopReason::ProgramEnd;
    if (events & TCore::UnknownInstruction) return TStopReason::UnknownInstruction;
    return reached ? TStopReason::Reached : TStopReason::Halted;
}

// ---- State

SimRegisterState TSimulator::GetRegisterState() const {
    const uint8_t status = m_Core.FPlane[TCore::STATUS];
    SimRegisterState state;
    state.W = m_Core.W;
    state.PC = m_Core.PC;
    state.PageSelect = m_Core.Page();
    state.BankSelect = m_Core.Bank();
    state.Z = (status & TCore::Z) != 0;
    state.DC = (status & TCore::DC) != 0;
    state.C = (status & TCore::C) != 0;
    const size_t levels = std::min(m_Core.Stack.size(), state.Stack.size());
    std::copy_n(m_Core.Stack.rbegin(), levels, state.Stack.begin());
    state.StackOverflow = m_Core.StackOverflow;
    state.StackUnderflow = m_Core.StackUnderflow;
    return state;
}

template <size_t Size> static QByteArray Bytes(const std::array<uint8_t, Size> &memory) {
    return {reinterpret_cast<const char *>(memory.data()), Size};
}

QByteArray TSimulator::ReadMemory(TMemorySpace space) const {
    switch (space) {
    case TMemorySpace::FPlane:
        return Bytes(m_Core.FPlaneImage());
    case TMemorySpace::RPlane:
        return Bytes(m_Core.RPlane);
    case TMemorySpace::Eeprom:
        return Bytes(m_Core.Eeprom);
    }
    return {};
}

void TSimulator::WriteMemory(TMemorySpace space, int address, uint8_t value) {
    if (address < 0) return;
    if (space == TMemorySpace::FPlane) return m_Core.Write(address, value);
    auto &plane = space == TMemorySpace::RPlane ? m_Core.RPlane : m_Core.Eeprom;
    if (size_t(address) < plane.size()) plane[address] = value;
}

// ---- Look-ahead

void TSimulator::LoadState() {
    TTarget &target = m_Host.GetTarget();
    const SimRegisterState state = target.GetRegisterState();
    m_Core.Reset();
    m_Core.W = state.W;
    m_Core.PC = state.PC;
    const int levels = std::min<int>(m_Core.Model().StackLevels, state.Stack.size());
    m_Core.Stack.assign(state.Stack.rend() - levels, state.Stack.rend());

    const QByteArray fPlane = target.ReadMemory(TMemorySpace::FPlane).left(m_FPlaneSize);
    const QByteArray rPlane = target.ReadMemory(TMemorySpace::RPlane).left(m_RPlaneSize);
    std::copy_n(fPlane.begin(), std::min<size_t>(fPlane.size(), m_Core.FPlane.size()), m_Core.FPlane.begin());
    std::copy_n(rPlane.begin(), std::min<size_t>(rPlane.size(), m_Core.RPlane.size()), m_Core.RPlane.begin());
}

// Stack overflows are ignored, because LoadState() fills all levels of the call stack, even unused ones.
// Therefore, each further call causes an overflow.
int TSimulator::Search(int atProgramEnd, bool stopsInCalls) {
    if (m_Stops[m_Core.PC]) return m_Core.PC;
    FindTablePointer();
    int left = 1'000'000; // instructions until the search gives up
    do {
        m_Core.Events = 0;
        if (m_Core.Execute(left, m_Stops, stopsInCalls)) return m_Core.PC;
    } while (m_Core.Events == TCore::StackError && !m_Core.StackUnderflow);
    return m_Core.Events & TCore::ProgramEnd ? atProgramEnd : -1;
}

int TSimulator::GetNextSourceCodeAddress(const QString &file, int atProgramEnd, bool stopsInCalls) {
    LoadState();
    const SCD *current = m_Correlation.FindAddress(m_Core.PC);
    if (!current || !SameFile(current->strFullName, file)) return -1;
    StopAtLinesWithSource([&](const SCD &record) {
        return record.uiLine != current->uiLine || record.strFullName != current->strFullName;
    });
    return Search(atProgramEnd, stopsInCalls);
}

int TSimulator::GetNextSourceCodeAddressWithoutLine() {
    LoadState();
    StopAtLines(m_Correlation.Records(), [](const SCD &) { return true; });
    return Search(-1);
}

int TSimulator::GetNextCSourceCodeAddress() {
    LoadState();
    StopAtLinesWithSource([](const SCD &record) {
        return ExtensionOf(record.strFullName).compare(".c", Qt::CaseInsensitive) == 0;
    });
    return Search(-1);
}
