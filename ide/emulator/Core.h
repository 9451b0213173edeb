#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

class TCore;

// Does what the instruction at pc does and gives the address of the next one. A and B are its operands.
using TExecute = uint16_t (*)(TCore &core, uint16_t pc, int a, int b);

// An instruction on a register may have a second function, for registers that do nothing but keep a byte.
// It has no branches: in a long program most of them would be mispredicted.
struct TInstructionKind {
    TExecute Execute = nullptr;
    TExecute OnPlainByte = nullptr;
};
constexpr int InEachBank = 0x10000; // added to OnPlainByte's a when every bank has such a register of its own

const TInstructionKind *FindInstruction(std::string_view mnemonic); // in upper case; null when there is none

// A program word, decoded.
struct TInstruction {
    TExecute Execute; // the function of Kind that is right for the operand
    const TInstructionKind *Kind;
    int32_t A;
    int16_t B;
    uint16_t Word;
};

// How the chips differ.
struct TCoreModel {
    bool IsBanked = false;                            // four RAM banks, whose common registers are one
    int BankSize = 0;                                 // from one RAM bank to the next, 0: there is but one
    int FirstBankedAddress = 0;                       // those below are the same in all banks
    int PageRegister = 3, PageMask = 0, PageSize = 0; // select the ROM page of a jump
    int RsrAddress = -1; // the register that points into the R-plane for an operand 0, -1 without one
    int StackLevels = 16;
};

// The chip's 8-bit core with its memories. Register 2, the low byte of the program counter, holds the address
// of the running instruction plus 1, between runs that of the next one plus 1.
class TCore {
public:
    enum : uint8_t { Halted = 1, Ended = 2, StackError = 4, ProgramEnd = 8, UnknownInstruction = 16 };
    enum { Indirect = 0, PCL = 2, STATUS = 3, FSR = 4, PCLATH = 10 };
    enum : uint8_t { C = 1, DC = 2, Z = 4, PowerDown = 8, TimeOut = 16 };
    static constexpr int ProgramSize = 0x10000;

    TCore();
    void SetModel(const TCoreModel &model);
    void ClearProgram();
    void SetInstruction(uint16_t address, const TInstructionKind &kind, int a, int b, uint16_t word);
    void Reset(); // the program, the model and Events stay

    // Executes up to count instructions and takes them off it. True when the next one's address is marked in
    // stops and, unless stopsInCalls is set, no call made since CallDepth was 0 is still open.
    bool Execute(int &count, const std::vector<uint8_t> &stops, bool stopsInCalls);

    const TCoreModel &Model() const { return m_Model; }
    uint16_t ProgramWord(uint16_t address) const { return m_Program[address].Word; }
    uint8_t Events = 0; // any of them ends Execute before the next instruction

    uint8_t W = 0;
    uint16_t PC = 0;
    std::array<uint8_t, 512> FPlane{}; // each byte at its PhysicalAddress
    std::array<uint8_t, 256> RPlane{}, Eeprom{};
    std::vector<uint16_t> Stack; // return addresses, the latest last
    bool StackOverflow = false, StackUnderflow = false;
    int CallDepth = 0;
    int DPH = -1, DPL = -1; // F-plane addresses of the table pointer, -1 when the program names none

    int Bank() const { return m_Model.BankSize ? FPlane[STATUS] >> 5 & (m_Model.IsBanked ? 3 : 1) : 0; }
    int Page() const { return m_Model.IsBanked ? FPlane[PCLATH] >> 3 & 3 : FPlane[STATUS] >> 7; }
    // Where the selected bank begins. Nearly every instruction asks for it, and few change it.
    size_t BankStart() const { return m_BankStart; }

    // Registers that several banks of a banked chip have in common are kept in the first of these.
    size_t PhysicalAddress(size_t address) const {
        constexpr unsigned inAllBanks = 1 << 0 | 1 << 2 | 1 << 3 | 1 << 4 | 1 << 10 | 1 << 11;
        const size_t offset = address & 0x7F;
        if (!m_Model.IsBanked || address >= FPlane.size()) return address;
        if (offset >= 0x70 || (offset < 16 && inAllBanks >> offset & 1)) return offset;
        return offset == 1 ? address & ~size_t(0x100) : address;
    }
    // Addresses beyond the F-plane read 0 and ignore what is written.
    uint8_t Read(size_t address) const {
        return address < FPlane.size() ? FPlane[PhysicalAddress(address)] : 0;
    }
    void Write(size_t address, uint8_t value) {
        if (address >= FPlane.size()) return;
        FPlane[PhysicalAddress(address)] = value;
        if (PhysicalAddress(address) == STATUS) SelectBank();
    }
    std::array<uint8_t, 512> FPlaneImage() const; // as the program sees it
    void SetFlags(uint8_t mask, uint8_t value) { FPlane[STATUS] = (FPlane[STATUS] & ~mask) | value; }

private:
    void SelectBank() { m_BankStart = Bank() * m_Model.BankSize; }
    void ChooseFunction(TInstruction &instruction) const;
    bool IsPlainByte(size_t address) const;

    TCoreModel m_Model;
    std::vector<TInstruction> m_Program; // by address
    size_t m_BankStart = 0;
};
