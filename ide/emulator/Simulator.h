#pragma once

#include "ide/debugger/LookAhead.h"
#include "ide/debugger/SCDObject.h"
#include "ide/debugger/Target.h"
#include "ide/emulator/Core.h"

#include <functional>

class TChipProperty;
class TDebugHost;

// Executes the program of the last build. One simulator stands in for the emulator board, another one looks
// ahead for the debugger.
// It keeps copies of what it needs of listing, correlation table and chip, so those may go at any time.
class TSimulator : public TLookAhead {
public:
    enum class TStopReason { Reached, Halted, Ended, StackError, ProgramEnd, UnknownInstruction };

    explicit TSimulator(TDebugHost &host) : m_Host(host), m_Stops(TCore::ProgramSize) {}

    // Each of these ends a run that is in progress.
    void Reset(); // registers, memory and call stack; the program stays
    void SetLSTObject(const TLSTObject &listing) override;
    void SetSCDObject(const TSCDObject &correlation) override;
    void SetChipProperty(const TChipProperty &chip, const QString &mappedChip);

    // Goes on from PC to one of the stops. At least one instruction is executed, so that a stop at PC does
    // not hold the program. As TTarget::Run.
    TStopReason Run(const std::vector<uint32_t> &stops, std::optional<int> returnCount = {});
    TStopReason Step(); // one instruction
    void RequestStop() { m_Core.Events |= TCore::Halted; }

    SimRegisterState GetRegisterState() const;
    QByteArray ReadMemory(TMemorySpace space) const;
    void WriteMemory(TMemorySpace space, int address, uint8_t value);

    int GetNextSourceCodeAddress(const QString &file, int atProgramEnd, bool stopsInCalls) override;
    int GetNextSourceCodeAddressWithoutLine() override;
    int GetNextCSourceCodeAddress() override;

private:
    TStopReason Execute(std::optional<int> returnCount = {});
    void FindTablePointer();
    void StopAtLines(const std::vector<SCD> &records, const std::function<bool(const SCD &)> &isStop);
    // Stops at the lines of the program that isStop accepts and whose source file exists.
    void StopAtLinesWithSource(const std::function<bool(const SCD &)> &isStop);

    void LoadState();
    int Search(int atProgramEnd, bool stopsInCalls = true);

    TDebugHost &m_Host;
    TCore m_Core;
    TSCDObject m_Correlation;
    int m_FPlaneSize = 0, m_RPlaneSize = 0;
    int m_DPH = -1, m_DPL = -1;   // the chip's table pointer
    std::vector<uint8_t> m_Stops; // by address: 1 where the present run or search stops
};
