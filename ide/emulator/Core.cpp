#include "ide/emulator/Core.h"

#include <algorithm>

static uint16_t EndOfProgram(TCore &core, uint16_t pc, int, int) {
    core.Events |= TCore::ProgramEnd;
    return pc;
}

TCore::TCore() : m_Program(ProgramSize) { ClearProgram(); }

void TCore::ClearProgram() {
    static const TInstructionKind end{EndOfProgram};
    std::fill(m_Program.begin(), m_Program.end(), TInstruction{EndOfProgram, &end, 0, 0, 0});
}

void TCore::SetInstruction(uint16_t address, const TInstructionKind &kind, int a, int b, uint16_t word) {
    m_Program[address] = {kind.Execute, &kind, uint16_t(a), int16_t(b), word};
    ChooseFunction(m_Program[address]);
}

void TCore::SetModel(const TCoreModel &model) {
    m_Model = model;
    for (TInstruction &instruction : m_Program)
        ChooseFunction(instruction);
}

void TCore::ChooseFunction(TInstruction &instruction) const {
    const int f = uint16_t(instruction.A), banks = m_Model.IsBanked ? 4 : 2;
    const bool inEachBank = f >= m_Model.FirstBankedAddress;
    bool isPlain = instruction.Kind->OnPlainByte;
    for (int bank = 0; bank < (inEachBank ? banks : 1); ++bank)
        isPlain = isPlain && IsPlainByte(f + bank * m_Model.BankSize);
    instruction.Execute = isPlain ? instruction.Kind->OnPlainByte : instruction.Kind->Execute;
    instruction.A = isPlain && inEachBank ? f + InEachBank : f;
}

bool TCore::IsPlainByte(size_t address) const {
    return address > STATUS && address < FPlane.size() && PhysicalAddress(address) == address;
}

void TCore::Reset() {
    W = 0;
    PC = 0;
    FPlane.fill(0);
    RPlane.fill(0);
    Eeprom.fill(0);
    Stack.clear();
    StackOverflow = StackUnderflow = false;
    CallDepth = 0;
}

std::array<uint8_t, 512> TCore::FPlaneImage() const {
    std::array<uint8_t, 512> image;
    for (size_t address = 0; address < image.size(); ++address)
        image[address] = Read(address);
    return image;
}
