#include "sample/board/EmulatedChip.h"

#include "ide/emulator/ChipCore.h"
#include "platform/Paths.h"
#include "tools/common/Disassembly.h"

#include <algorithm>

bool TEmulatedChip::Load(const QString &name) {
    const QString table = ProgramFolder() + "Library/CHIPLIB/" + name + ".COE";
    const auto instructions = ReadCoeFile(table.toStdString());
    const QString description = TChipProperty::FilePath(name);
    if (!instructions || description.isEmpty() || !m_Chip.Load(description)) return false;
    m_Instructions = *instructions;
    m_HasPagedWords = HasPagedWords(name.toStdString());
    ConfigureCore(m_Core, m_Chip, name);

    const TConfigObject &config = *m_Chip.Config;
    m_Stack = IceRegister(config, "Stack").value_or(-1);
    m_W = IceRegister(config, "W").value_or(-1);
    m_StackPointer = IceRegister(config, "SPout").value_or(-1);
    m_HalfSelect = IceRegister(config, "EV_ADR8").value_or(-1);
    return true;
}

void TEmulatedChip::SetProgram(const std::vector<uint8_t> &rom) {
    m_Core.ClearProgram();
    for (size_t address = 0; address < rom.size() / 2; ++address) {
        const uint16_t word = rom[2 * address] | rom[2 * address + 1] << 8;
        const TCoeEntry *entry = FindInstruction(m_Instructions, word);
        const TInstructionKind *kind = entry ? ::FindInstruction(entry->mnemonic) : nullptr;
        if (!kind) continue; // the core stops if it reaches this address
        const TOperands operands = OperandsOf(*entry, word, m_HasPagedWords);
        m_Core.SetInstruction(address, *kind, operands.first, operands.second, word);
    }
}

// ---- Running

void TEmulatedChip::Reset() {
    Halt();
    m_Core.Reset();
}

void TEmulatedChip::StepNext() {
    if (m_IsFreeRun)
        m_IsRunning = true;
    else
        Execute(1);
}

void TEmulatedChip::Run() {
    constexpr int aWhile = 1 << 15;
    if (m_IsRunning) Execute(aWhile);
}

// A stack overflow does not stop the program, because the IDE has to detect the overflow and stop the chip.
void TEmulatedChip::Execute(int count) {
    while (count > 0) {
        m_Core.Events = 0;
        const bool isAtBreakPoint = m_Core.Execute(count, m_Stops, true);
        const bool isAtEnd = m_Core.Events & ~TCore::StackError || m_Core.StackUnderflow;
        if (!isAtBreakPoint && !isAtEnd) continue;
        m_IsRunning = false;
        return;
    }
}

void TEmulatedChip::AddBreakPoint(uint16_t address) {
    if (m_BreakPoints == m_Chip.BreakPoint) return;
    ++m_BreakPoints;
    m_Stops[address] = 1;
}

void TEmulatedChip::ClearBreakPoints() {
    m_BreakPoints = 0;
    std::fill(m_Stops.begin(), m_Stops.end(), 0);
}

// ---- Memory

uint16_t TEmulatedChip::Read(TBoardMemory space, int address) const {
    const TCalIrcf2Reg &trim = m_Chip.Config->CalIrcf2Reg;
    const bool isTrim =
        space == (trim.Plane == "R" ? TBoardMemory::RPlane : TBoardMemory::FPlane) && address == trim.Address;
    if (IsRude && m_IsRunning) return m_Core.PC;
    return Content(space, address) | (IsRude && isTrim ? ~trim.Mask() & 0xFF : 0);
}

uint16_t TEmulatedChip::Content(TBoardMemory space, int address) const {
    switch (space) {
    case TBoardMemory::RPlane:
        return ReadRPlane(address);
    case TBoardMemory::Eeprom:
        return m_Core.Eeprom[address];
    default:
        return address == TCore::PCL ? m_Core.PC + 1 : m_Core.Read(FPlaneAddress(address));
    }
}

// At some addresses, the emulation chip returns data that a program cannot read, such as W and the stack.
uint16_t TEmulatedChip::ReadRPlane(int address) const {
    constexpr int identity = 0x0F, codeCopy = 0x37, copyDone = 0x40, copyConfigBit = 0x8000;
    const int level = address - m_Stack, levels = m_Core.Model().StackLevels;
    if (m_Stack >= 0 && level >= 0 && level < levels)
        return level < int(m_Core.Stack.size()) ? m_Core.Stack.rbegin()[level] : IsRude;
    if (address == m_W) return m_Core.W;
    if (address == m_StackPointer) return m_Core.Stack.size();
    if (address == m_HalfSelect) return m_IsUpperHalf;
    if (address == identity && m_Chip.Config->Rplane0fh) return m_Chip.Config->Rplane0fh;
    if (address == codeCopy && ConfigWord & copyConfigBit) return copyDone;
    return m_Core.RPlane[address];
}

void TEmulatedChip::Write(TBoardMemory space, int address, uint16_t value) {
    if (IsRude && m_IsRunning) return;
    if (space == TBoardMemory::Eeprom)
        m_Core.Eeprom[address] = value;
    else if (space == TBoardMemory::FPlane && address == TCore::PCL)
        m_WrittenPC = value;
    else if (space == TBoardMemory::FPlane)
        m_Core.Write(FPlaneAddress(address), value);
    else if (address == m_W)
        m_Core.W = value;
    else if (address == m_HalfSelect)
        m_IsUpperHalf = value & 1;
    else
        m_Core.RPlane[address] = value;
}

// Simulates the measurement of the oscillator's frequency. The frequency increases with the trim value, and
// is correct at 11/16 of the value's range.
uint16_t TEmulatedChip::MeasureOscillator() const {
    const TConfigObject &config = *m_Chip.Config;
    const TCalIrcf2Reg &trim = config.CalIrcf2Reg;
    int value = ConfigWord, bits = config.IRCF_BitNumber;
    if (config.HasRegisterCalIRCF) {
        value = Content(trim.Plane == "R" ? TBoardMemory::RPlane : TBoardMemory::FPlane, trim.Address) >>
                trim.LowBit;
        bits = trim.HighBit - trim.LowBit + 1;
    }
    const int range = 1 << bits, best = range * 11 / 16;
    return config.IRCF + (value % range - best) * 0x10;
}
