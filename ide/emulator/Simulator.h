#pragma once

#include "ide/debugger/LookAhead.h"
#include "ide/debugger/SCDObject.h"
#include "ide/debugger/Target.h"
#include "ide/emulator/Core.h"

#include <functional>

class TChipProperty;
class TDebugHost;

// Executes the program of the last build. One simulator replaces the emulator board, another one is the
// debugger's look-ahead, which finds the next source line. See TEmulateManager.
//
// The simulator copies what it needs from the listing, the correlation table and the chip, so the caller does
// not have to keep them.
class TSimulator : public TLookAhead {
public:
    // Reached: the program is at a stop. Halted: the user has paused it. Ended: the simulator has been reset,
    // or has received another program or chip.
    enum class TStopReason { Reached, Halted, Ended, StackError, ProgramEnd, UnknownInstruction };

    explicit TSimulator(TDebugHost &host) : m_Host(host), m_Stops(TCore::ProgramSize) {}

    // Each of these functions ends a run that is in progress.
    void Reset(); // clears the registers, the memories and the call stack, but not the program
    void SetLSTObject(const TLSTObject &listing) override;
    void SetSCDObject(const TSCDObject &correlation) override;
    void SetChipProperty(const TChipProperty &chip, const QString &mappedChip);

    // Runs the program from PC until it reaches one of the stops. At least one instruction is executed, so
    // that the program can leave a stop at PC. For the parameters, see TTarget::Run().
    TStopReason Run(const std::vector<uint32_t> &stops, std::optional<int> returnCount = {});
    TStopReason Step(); // executes one instruction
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
    // Sets stops at all addresses of the source lines for which isStop returns true, and removes all
    // other stops.
    void StopAtLines(const std::vector<SCD> &records, const std::function<bool(const SCD &)> &isStop);
    // Like StopAtLines() for all lines of the program, but omits lines whose source file does not exist.
    void StopAtLinesWithSource(const std::function<bool(const SCD &)> &isStop);

    // Copies the registers, the call stack, the F-plane and the R-plane from the active target.
    void LoadState();
    // Executes the program until it reaches a stop, and returns the address of the stop. Returns atProgramEnd
    // if the program ends first, or -1 if no stop was found.
    int Search(int atProgramEnd, bool stopsInCalls = true);

    TDebugHost &m_Host;
    TCore m_Core;
    TSCDObject m_Correlation;
    int m_FPlaneSize = 0, m_RPlaneSize = 0;
    int m_DPH = -1, m_DPL = -1;   // the addresses of the table pointer in the chip's register list
    std::vector<uint8_t> m_Stops; // 1 for each address at which the current run or search stops
};
