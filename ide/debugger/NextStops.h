#pragma once

#include "ide/debugger/DebugHost.h"
#include "ide/debugger/SCDObject.h"

#include <cstdint>
#include <optional>
#include <vector>

class TChipProperty;
class TLookAhead;
class TLSTObject;

using TStopList = std::vector<uint32_t>; // program addresses, none twice

// Stepping by source lines works with breakpoints: these are the addresses at which the program may next
// reach another line.
class TNextStops {
public:
    // All of them outlive it.
    TNextStops(TDebugHost &host, TLookAhead &search, const TLSTObject &listing, const TSCDObject &correlation,
               const TChipProperty &chip, const QString &mappedChip);

    void UseTables(); // after each change of listing and correlation

    // True when the step returns from the function, so that the return address is a stop, too.
    bool GetNextSourceCodeAddress(int address, TStopList &stops); // steps into calls
    // Steps over calls. The user is told when the program leaves the file.
    bool GetNextSourceCodeAddressWithoutCall(int address, TStopList &stops);

    // By executing ahead; one stop at most.
    void GetNextSourceCodeAddressBySimulator(int address, TStopList &stops, bool intoCalls = true);
    void GetNextCSourceCodeAddressBySimulator(int address, TStopList &stops); // the next line of a ".C" file

    bool HasSource(int address) const;
    bool IsCall(int address) const;
    // Whether the next instruction leads out of the lines that have a source: a call of such a function, or
    // code without a line.
    bool IsStepOutOfSource(int address) const;

    static void AddStopAddress(uint32_t address, TStopList &stops);
    int ApplyRomPageSelect(int index, int target) const; // where the jump or call at index leads

private:
    // The source line that an address belongs to.
    struct TLine {
        QString File;
        int Line = -1, First = 0, Last = 0;    // addresses
        int Copy = 0;                          // of the file's code
        int Records = 0;                       // of this line in the correlation table, and in this copy
        int HighestFirst = 0, HighestLast = 0; // the one of them that ends highest
    };
    TLine LineOf(int address) const;
    bool EndsFunction(const TLine &line) const;
    int EndOf(int last) const;

    QString Mnemonic(int address) const;
    int TargetOf(int address) const;
    bool IsCProject() const { return m_Host.GetCompiler() != "ASM"; }
    bool IsPiccProject() const { return m_Host.GetCompiler() == "PICC"; }

    // Stops of the present line; true when it may return from the function.
    bool StepIntoInstruction(const TLine &line, TStopList &stops);
    bool StepIntoLine(const TLine &line, TStopList &stops);
    bool StepOverInstruction(const TLine &line, TStopList &stops) const;
    bool StepOverLine(const TLine &line, TStopList &stops) const;
    // Stops of the line that follows in the file; false when there is none.
    bool StepIntoNextLine(const TLine &line, TStopList &stops) const;
    bool StepOverToNextLine(const TLine &line, TStopList &stops) const;

    void AddStopsAround(const TLine &line, TStopList &stops) const;
    bool IsStopOfGoto(const TLine &line, int target) const;
    static bool ReachesAnotherLine(const TLine &line, const TLine &target);
    const SCD *LineAfter(const TLine &line) const;
    void EnterSwitch(const TLine &line, int headLine, int target);

    TDebugHost &m_Host;
    TLookAhead &m_Search;
    const TLSTObject &m_Listing;
    const TSCDObject &m_Correlation;
    const TChipProperty &m_Chip;
    const bool m_IsBankedChip;
    std::optional<int> m_SwitchEnd; // while the program is in a C switch: the last address of its dispatch
};
