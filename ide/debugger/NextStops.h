#pragma once

#include "ide/debugger/DebugHost.h"
#include "ide/debugger/SCDObject.h"

#include <cstdint>
#include <optional>
#include <vector>

class TChipProperty;
class TLookAhead;
class TLSTObject;

using TStopList = std::vector<uint32_t>; // program addresses without duplicates

// Finds the stops of a source-level step: the addresses where the step may end. The target then runs until it
// reaches one of them. The functions add the stops to the parameter "stops".
class TNextStops {
public:
    // mappedChip is the result of TUiProcess::EffectiveChipName(). All other arguments must outlive
    // this object.
    TNextStops(TDebugHost &host, TLookAhead &lookAhead, const TLSTObject &listing,
               const TSCDObject &correlation, const TChipProperty &chip, const QString &mappedChip);

    void UseTables(); // call this after each change of the listing or the correlation table

    // These functions find the stops of a step that begins at "address". They return true if the step may
    // return from the current function. In this case, the caller also has to add the return address.
    bool GetNextSourceCodeAddress(int address, TStopList &stops); // step into
    // Step over. If the line has no stops, because the program continues in another file, shows a message and
    // adds the address after the line.
    bool GetNextSourceCodeAddressWithoutCall(int address, TStopList &stops);

    // These functions use TLookAhead and find at most one stop. intoCalls: false skips lines in
    // called functions.
    void GetNextSourceCodeAddressBySimulator(int address, TStopList &stops, bool intoCalls = true);
    void GetNextCSourceCodeAddressBySimulator(int address, TStopList &stops); // the next line of a ".C" file

    bool HasSource(int address) const; // returns true if the address belongs to a source file that exists
    bool IsCall(int address) const;
    // Returns true if the address has no source line, or if its line only calls a function without source.
    bool IsStepOutOfSource(int address) const;

    static void AddStopAddress(uint32_t address, TStopList &stops);
    // Returns the address that the jump or call at "index" reaches. "target" is its operand, which usually
    // does not include the ROM page.
    int ApplyRomPageSelect(int index, int target) const;

private:
    // A source line and its machine code. The code can consist of several pieces, each with its own record in
    // the correlation table. For example, the first line of a loop has code before and after the loop's body.
    struct TLine {
        QString File;
        // Line is -1 if the address has no source line. First and Last limit the current piece.
        int Line = -1, First = 0, Last = 0;
        SCD::TCopy Copy;
        int Records = 0;                       // the number of pieces in this copy
        int HighestFirst = 0, HighestLast = 0; // the addresses of the piece with the highest last address
    };
    TLine LineOf(int address) const;
    bool EndsFunction(const TLine &line) const;
    int LimitToProgram(int last) const; // returns "last", or the end of the program if that comes first

    QString Mnemonic(int address) const;
    int TargetOf(int address) const;
    bool IsCProject() const { return m_Host.GetCompiler() != "ASM"; }
    bool IsPiccProject() const { return m_Host.GetCompiler() == "PICC"; }

    // These functions add the stops that the program can reach from the current line by jumps and skips, and
    // for a step into also by calls. They return true if the line contains a return instruction, but
    // StepIntoInstruction() only if this instruction is RET, not RETLW or RETI.
    bool StepIntoInstruction(const TLine &line, TStopList &stops);
    bool StepIntoLine(const TLine &line, TStopList &stops);
    bool StepOverInstruction(const TLine &line, TStopList &stops) const;
    bool StepOverLine(const TLine &line, TStopList &stops) const;
    // These functions add the beginning of the next line in the file, the address after the current line, and
    // the targets of the jumps in the next line. StepIntoNextLine() also adds the targets of calls. In PICC
    // projects, it only checks the instruction after the current line. Both functions return false if the
    // file has no later line.
    bool StepIntoNextLine(const TLine &line, TStopList &stops) const;
    bool StepOverToNextLine(const TLine &line, TStopList &stops) const;

    void AddStopsAround(const TLine &line, TStopList &stops) const;
    bool IsStopOfJump(const TLine &line, int target) const;
    static bool ReachesAnotherLine(const TLine &line, const TLine &target);
    const SCD *LineAfter(const TLine &line) const;
    void EnterSwitch(const TLine &line, int headLine, int target);

    TDebugHost &m_Host;
    TLookAhead &m_LookAhead;
    const TLSTObject &m_Listing;
    const TSCDObject &m_Correlation;
    const TChipProperty &m_Chip;
    const bool m_IsBankedChip;
    // The last address of the instructions that select the case of a C switch. Only set while the program
    // executes these instructions.
    std::optional<int> m_SwitchEnd;
};
