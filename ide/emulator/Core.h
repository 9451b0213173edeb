#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

class TCore;

// Executes the instruction at address pc and returns the address of the next instruction. a and b are the
// operands. b is -1 if there is no second operand.
using TExecute = uint16_t (*)(TCore &core, uint16_t pc, int a, int b);

// The functions that execute an instruction such as ADDWF.
struct TInstructionKind {
    TExecute Execute = nullptr; // works with every operand
    // A faster function for registers that only store a byte, unlike PCL or STATUS. Null if there is no
    // such function. It avoids branches, because the computer's processor would mispredict most of them in
    // a long program.
    TExecute OnPlainByte = nullptr;
};
// This flag is added to operand a of OnPlainByte if each RAM bank has its own register at this address. The
// function then uses the register in the selected bank.
constexpr int InEachBank = 0x10000;

// Returns null if there is no such instruction. The mnemonic must be in upper case.
const TInstructionKind *FindInstruction(std::string_view mnemonic);

// A decoded program word.
struct TInstruction {
    TExecute Execute; // one of the functions in Kind, depending on the operand
    const TInstructionKind *Kind;
    int32_t A;
    int16_t B;
    uint16_t Word; // the machine code, which programs can read as data
};

// The properties of the core that differ between the chips.
struct TCoreModel {
    bool IsBanked = false;      // true: four RAM banks that share some registers; false: one or two banks
    int BankSize = 0;           // bytes in a RAM bank; 0 if there is only one bank
    int FirstBankedAddress = 0; // registers below this address are the same in all banks
    // If the bit PageMask is set in PageRegister, jumps go to the upper ROM page, which starts at PageSize.
    int PageRegister = 3, PageMask = 0, PageSize = 0;
    // The register that contains the R-plane address for instructions with operand 0; -1 if there is none.
    int RsrAddress = -1;
    int StackLevels = 16;
};

// The chip's 8-bit core with its memories. It executes a decoded program. There are two data memories: nearly
// all instructions use the F-plane, and only MOVWR and MOVRW use the R-plane.
//
// While an instruction is executed, the register PCL contains the low byte of the address after it. After
// Execute(), PCL contains the low byte of PC plus 1.
class TCore {
public:
    // Bits of Events. The caller sets Halted and Ended. Instructions set the other bits.
    enum : uint8_t { Halted = 1, Ended = 2, StackError = 4, ProgramEnd = 8, UnknownInstruction = 16 };
    // F-plane addresses of special registers.
    enum { Indirect = 0, PCL = 2, STATUS = 3, FSR = 4, PCLATH = 10 };
    // Bits of STATUS.
    enum : uint8_t { C = 1, DC = 2, Z = 4, PowerDown = 8, TimeOut = 16 };
    static constexpr int ProgramSize = 0x10000;

    TCore();
    void SetModel(const TCoreModel &model);
    void ClearProgram();
    void SetInstruction(uint16_t address, const TInstructionKind &kind, int a, int b, uint16_t word);
    void Reset(); // clears the registers, the memories and the call stack, but not the program and Events

    // Executes instructions until the program reaches a stop, an event occurs, or "count" instructions have
    // been executed. Returns true if the program has reached a stop. Subtracts the number of executed
    // instructions from count. "stops" has an element for each address, which is 1 for a stop. If
    // stopsInCalls is false, stops are ignored while CallDepth is greater than 0.
    bool Execute(int &count, const std::vector<uint8_t> &stops, bool stopsInCalls);

    const TCoreModel &Model() const { return m_Model; }
    uint16_t ProgramWord(uint16_t address) const { return m_Program[address].Word; }
    uint8_t Events = 0; // any event makes Execute() return before the next instruction

    uint8_t W = 0;
    uint16_t PC = 0;
    std::array<uint8_t, 512> FPlane{}; // indexed by PhysicalAddress()
    std::array<uint8_t, 256> RPlane{}, Eeprom{};
    std::vector<uint16_t> Stack; // return addresses, the latest last
    bool StackOverflow = false, StackUnderflow = false;
    int CallDepth = 0;      // each call adds 1, and each return subtracts 1 until the value is 0
    int DPH = -1, DPL = -1; // F-plane addresses of the table pointer's high and low byte, -1 if unknown

    // The selected RAM bank and ROM page.
    int Bank() const { return m_Model.BankSize ? FPlane[STATUS] >> 5 & (m_Model.IsBanked ? 3 : 1) : 0; }
    int Page() const { return m_Model.IsBanked ? FPlane[PCLATH] >> 3 & 3 : FPlane[STATUS] >> 7; }
    // Returns the F-plane address where the selected bank begins. The address is cached, because nearly every
    // instruction needs it and few instructions change it.
    size_t BankStart() const { return m_BankStart; }

    // Returns the index of a register in FPlane. If several banks share the register, it is stored in the
    // first of these banks.
    size_t PhysicalAddress(size_t address) const {
        constexpr unsigned inAllBanks = 1 << 0 | 1 << 2 | 1 << 3 | 1 << 4 | 1 << 10 | 1 << 11;
        const size_t offset = address & 0x7F;
        if (!m_Model.IsBanked || address >= FPlane.size()) return address;
        if (offset >= 0x70 || (offset < 16 && inAllBanks >> offset & 1)) return offset;
        return offset == 1 ? address & ~size_t(0x100) : address;
    }
    // Outside of the F-plane, Read() returns 0 and Write() does nothing.
    uint8_t Read(size_t address) const {
        return address < FPlane.size() ? FPlane[PhysicalAddress(address)] : 0;
    }
    void Write(size_t address, uint8_t value) {
        if (address >= FPlane.size()) return;
        FPlane[PhysicalAddress(address)] = value;
        if (PhysicalAddress(address) == STATUS) SelectBank();
    }
    // Returns the F-plane as the program sees it: with the shared registers in each of their banks.
    std::array<uint8_t, 512> FPlaneImage() const;
    // Replaces the bits of STATUS that are set in the mask.
    void SetFlags(uint8_t mask, uint8_t value) { FPlane[STATUS] = (FPlane[STATUS] & ~mask) | value; }

private:
    void SelectBank() { m_BankStart = Bank() * m_Model.BankSize; }
    void ChooseFunction(TInstruction &instruction) const;
    bool IsPlainByte(size_t address) const;

    TCoreModel m_Model;
    std::vector<TInstruction> m_Program; // indexed by address
    size_t m_BankStart = 0;
};
