#include "ide/debugger/NextStops.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/LSTObject.h"
#include "ide/debugger/LookAhead.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/Paths.h"

#include <algorithm>

static bool IsJump(const QString &mnemonic) { return mnemonic == "GOTO" || mnemonic == "LGOTO"; }
static bool IsReturn(const QString &mnemonic) { return mnemonic.startsWith("RET"); } // also RETLW, RETI

static bool IsSkip(const QString &mnemonic) {
    return mnemonic.endsWith("SZ") || mnemonic.startsWith("BTF") || mnemonic.startsWith("BTX");
}

TNextStops::TNextStops(TDebugHost &host, TLookAhead &lookAhead, const TLSTObject &listing,
                       const TSCDObject &correlation, const TChipProperty &chip, const QString &mappedChip)
    : m_Host(host), m_LookAhead(lookAhead), m_Listing(listing), m_Correlation(correlation), m_Chip(chip),
      m_IsBankedChip(IsBankedChip(mappedChip)) {
    UseTables(); // m_LookAhead may still contain the tables of the previous project
}

void TNextStops::UseTables() {
    m_SwitchEnd.reset();
    m_LookAhead.SetLSTObject(m_Listing);
    m_LookAhead.SetSCDObject(m_Correlation);
}

void TNextStops::AddStopAddress(uint32_t address, TStopList &stops) {
    if (std::find(stops.begin(), stops.end(), address) == stops.end()) stops.push_back(address);
}

// ---- The tables

TNextStops::TLine TNextStops::LineOf(int address) const {
    TLine line;
    line.Line = m_Correlation.GetLineRangeOfAddress(address, line.File, line.First, line.Last);
    if (line.Line == -1) return line;
    line.Copy = m_Correlation.FindAddress(address)->Copy;
    line.Records = m_Correlation.GetRecordCountOfLine(line.File, line.Line, line.HighestFirst,
                                                      line.HighestLast, line.Copy);
    return line;
}

bool TNextStops::HasSource(int address) const {
    const SCD *record = m_Correlation.FindAddress(address);
    return record && m_Host.FileExists(record->strFullName);
}

QString TNextStops::Mnemonic(int address) const { return m_Listing.GetOPCodeName(address); }

bool TNextStops::IsCall(int address) const {
    const QString mnemonic = Mnemonic(address);
    return mnemonic == "CALL" || mnemonic == "LCALL";
}

// Returns true if the line ends with a return instruction that the program cannot skip.
bool TNextStops::EndsFunction(const TLine &line) const {
    return IsReturn(Mnemonic(line.Last)) && (line.First == line.Last || !IsSkip(Mnemonic(line.Last - 1)));
}

int TNextStops::LimitToProgram(int last) const { return std::min(last, int(m_Listing.GetCount()) - 1); }

// ---- Jump targets

// The instruction before the jump may select the ROM page. If it does not, banked chips use the page in their
// page register, and other chips stay in the current page.
int TNextStops::ApplyRomPageSelect(int index, int target) const {
    const TRomPage page(*m_Chip.Config, m_IsBankedChip);
    const QString mnemonic = Mnemonic(index);
    if (m_IsBankedChip && (mnemonic == "LCALL" || mnemonic == "LGOTO"))
        return target; // the operand contains the page

    const auto isUpperPage = [&] {
        const QString before = Mnemonic(index - 1);
        const int address = m_Listing.GetSubCode(index - 1);
        const bool isPageBit = page.Bit >= 0 && m_Listing.GetParameter(index - 1) == page.Bit;
        const bool isPaged = m_IsBankedChip && address == page.Register;
        // "BC" and "BS" also match BCX and BSX, which have the same effect.
        if (isPageBit && ((before == "BCF" && address == 3) || (isPaged && before.startsWith("BC"))))
            return false;
        if (isPageBit && ((before == "BSF" && address == 3) || (isPaged && before.startsWith("BS"))))
            return true;
        if (!m_IsBankedChip) return index >= page.Size;
        return (m_Chip.FPlane1->ValueImage[page.Register] & page.Mask()) != 0;
    };
    // The sum is unsigned, because damaged listings can contain numbers that would overflow.
    return isUpperPage() ? int(uint32_t(target) + page.Size) : target;
}

int TNextStops::TargetOf(int address) const {
    const int target = m_Listing.GetSubCode(address);
    return IsCProject() ? ApplyRomPageSelect(address, target) : target;
}

// Returns true if a jump from "line" to "target" may end the step. This includes jumps within a line that
// consists of several pieces, for example to the head of a loop.
bool TNextStops::ReachesAnotherLine(const TLine &line, const TLine &target) {
    return target.Records > 1 ||
           (target.Line != -1 && (target.Line != line.Line || target.File != line.File));
}

// Returns the first record in the table that belongs to a later line of the same file; null if there is none.
const SCD *TNextStops::LineAfter(const TLine &line) const {
    for (const SCD &record : m_Correlation.Records())
        if (record.uiLine > line.Line && record.strFullName == line.File && record.Copy == line.Copy)
            return &record;
    return nullptr;
}

// Adds stops that are not jump targets. If the line ends with a skip instruction, adds the address after the
// skipped instruction. If the line has several pieces and the external compiler was used, adds the beginning
// of the last piece and the address after that piece.
void TNextStops::AddStopsAround(const TLine &line, TStopList &stops) const {
    if (line.Records > 1 && IsPiccProject()) {
        AddStopAddress(line.HighestFirst, stops);
        AddStopAddress(line.HighestLast + 1, stops);
    }
    if (IsSkip(Mnemonic(line.Last))) AddStopAddress(line.Last + 2, stops);
}

// ---- C switch

// The code of a C switch begins with a jump to the next address. The instructions at that address select the
// case. Each of their jumps leads to a case, so the step may end at any of the jump targets.
//
// Sets m_SwitchEnd if "line" is the beginning of a switch. To recognize it, the function looks for "{" in the
// source text of "line", and for "switch" in the source text of the line with the number headLine.
void TNextStops::EnterSwitch(const TLine &line, int headLine, int target) {
    if (!IsCProject() || target != line.Last + 1) return;
    const QStringList source = ReadLines(line.File, g_iLanguage).value_or(QStringList());
    const QString head = source.value(headLine - 1);
    if (!source.value(line.Line - 1).contains('{')) return;
    if (!head.contains("switch(") && !head.contains("switch (")) return;
    m_SwitchEnd = LineOf(target).Last;
}

// ---- Step into

bool TNextStops::GetNextSourceCodeAddress(int address, TStopList &stops) {
    const TLine line = LineOf(address);
    const bool isMakersC = m_Host.GetCompiler() == "C";
    if (isMakersC && !QStringList{".C", ".H", ".INC"}.contains(ExtensionOf(line.File).toUpper())) {
        stops.clear();
        GetNextCSourceCodeAddressBySimulator(address, stops);
        return false;
    }
    if (m_SwitchEnd && *m_SwitchEnd < address) m_SwitchEnd.reset();
    if (!HasSource(address)) return false;

    const bool returns =
        line.First == line.Last ? StepIntoInstruction(line, stops) : StepIntoLine(line, stops);
    if (returns && EndsFunction(line)) return true;
    if (StepIntoNextLine(line, stops) || !isMakersC || !stops.empty()) return returns;
    GetNextSourceCodeAddressBySimulator(address, stops);
    return stops.size() == 1 && Mnemonic(stops[0]) == "RET";
}

bool TNextStops::StepIntoInstruction(const TLine &line, TStopList &stops) {
    const QString mnemonic = Mnemonic(line.Last);
    if (mnemonic == "RET") return true;
    if (!IsJump(mnemonic) && !IsCall(line.Last)) return false;
    if (line.Records > 1) {
        AddStopAddress(line.Last + 1, stops);
        return false;
    }
    const int target = TargetOf(line.Last);
    EnterSwitch(line, line.Line - 1, target);
    if (HasSource(target)) AddStopAddress(target, stops);
    return false;
}

bool TNextStops::StepIntoLine(const TLine &line, TStopList &stops) {
    const bool isInPieces = line.Records > 1;
    bool returns = false;
    AddStopsAround(line, stops);
    for (int address = line.First; address <= LimitToProgram(line.Last); ++address) {
        const QString mnemonic = Mnemonic(address);
        returns = returns || IsReturn(mnemonic);
        const bool isJump = IsJump(mnemonic);
        if (!isJump && !IsCall(address)) continue;
        const int target = TargetOf(address);
        bool isStop;
        if (!isJump) {
            isStop = HasSource(target);
        } else if (!isInPieces) {
            EnterSwitch(line, line.Line, target);
            isStop = IsStopOfJump(line, target);
        } else {
            isStop = !IsCProject() || (target != address + 1 && (target < line.First || target > line.Last));
        }
        if (isStop) AddStopAddress(target, stops);
    }
    return returns;
}

bool TNextStops::IsStopOfJump(const TLine &line, int target) const {
    return !IsCProject() || (m_SwitchEnd && target > line.Last) || target < line.First ||
           ReachesAnotherLine(line, LineOf(target));
}

bool TNextStops::StepIntoNextLine(const TLine &line, TStopList &stops) const {
    const SCD *next = LineAfter(line);
    if (!next) return false;
    int first = next->uiFirstAddress, last = next->uiLastAddress;
    AddStopAddress(first, stops);
    AddStopAddress(line.Last + 1, stops);
    if (IsPiccProject()) first = last = line.Last + 1;
    for (int address = first; address <= LimitToProgram(last); ++address) {
        if (!IsJump(Mnemonic(address)) && !IsCall(address)) continue;
        const int target = TargetOf(address);
        if (HasSource(target)) AddStopAddress(target, stops);
    }
    return true;
}

// ---- Step over

bool TNextStops::GetNextSourceCodeAddressWithoutCall(int address, TStopList &stops) {
    if (!HasSource(address)) return false;
    const TLine line = LineOf(address);
    const bool returns =
        line.First == line.Last ? StepOverInstruction(line, stops) : StepOverLine(line, stops);
    if (returns && EndsFunction(line)) return true;
    if (StepOverToNextLine(line, stops) || !stops.empty()) return returns;
    m_Host.ShowMessage("Step Over not support jump to others file, execute next PC now.");
    AddStopAddress(line.Last + 1, stops);
    return false;
}

bool TNextStops::StepOverInstruction(const TLine &line, TStopList &stops) const {
    const QString mnemonic = Mnemonic(line.Last);
    if (IsReturn(mnemonic)) return true;
    if (!IsJump(mnemonic)) return false;
    if (line.Records > 1)
        AddStopAddress(line.Last + 1, stops);
    else
        AddStopAddress(ApplyRomPageSelect(line.Last, m_Listing.GetSubCode(line.Last)), stops);
    return false;
}

bool TNextStops::StepOverLine(const TLine &line, TStopList &stops) const {
    const bool isInPieces = line.Records > 1;
    bool returns = false;
    AddStopsAround(line, stops);
    for (int address = line.First; address <= LimitToProgram(line.Last); ++address) {
        returns = returns || IsReturn(Mnemonic(address));
        if (!IsJump(Mnemonic(address))) continue;
        const int target = ApplyRomPageSelect(address, m_Listing.GetSubCode(address));
        const TLine targetLine = LineOf(target);
        if (isInPieces || ReachesAnotherLine(line, targetLine))
            AddStopAddress(target, stops);
        else if (IsPiccProject())
            AddStopAddress(targetLine.Line != line.Line ? target : targetLine.HighestLast + 1, stops);
    }
    return returns;
}

bool TNextStops::StepOverToNextLine(const TLine &line, TStopList &stops) const {
    const SCD *next = LineAfter(line);
    if (!next) return false;
    AddStopAddress(next->uiFirstAddress, stops);
    AddStopAddress(line.Last + 1, stops);
    for (int address = next->uiFirstAddress; address <= LimitToProgram(next->uiLastAddress); ++address)
        if (IsJump(Mnemonic(address)))
            AddStopAddress(ApplyRomPageSelect(address, m_Listing.GetSubCode(address)), stops);
    return true;
}

// ---- Look-ahead

void TNextStops::GetNextSourceCodeAddressBySimulator(int address, TStopList &stops, bool intoCalls) {
    const TLine line = LineOf(address);
    const int next = line.Line == -1 ? m_LookAhead.GetNextSourceCodeAddressWithoutLine()
                                     : m_LookAhead.GetNextSourceCodeAddress(line.File, line.Last, intoCalls);
    if (next != -1) AddStopAddress(next, stops);
}

void TNextStops::GetNextCSourceCodeAddressBySimulator(int address, TStopList &stops) {
    if (!m_Correlation.FindAddress(address)) return;
    const int next = m_LookAhead.GetNextCSourceCodeAddress();
    if (next != -1) AddStopAddress(next, stops);
}

bool TNextStops::IsStepOutOfSource(int address) const {
    const TLine line = LineOf(address);
    if (line.Line == -1) return true;
    if (line.First != line.Last || line.Records > 1 || !IsCall(address)) return false;
    return !HasSource(ApplyRomPageSelect(address, m_Listing.GetSubCode(address)));
}
