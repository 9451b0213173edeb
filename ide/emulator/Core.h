#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

class TCore;

// Does what the instruction at pc does and gives the address of the next one. A and B are its operands.
using TExecute = uint16_t (*)(TCore &core, uint16_t pc, int a, int b);

// A program word, decoded.
struct TInstruction {
    TExecute Execute;
    int32_t A;
    int16_t B;
    uint16_t Word;
};

TExecute FindInstruction(std::string_view mnemonic); // in upper case; null when there is none

// How the chips differ.
struct TCoreModel {
    bool IsBanked = false;                            // four RAM banks, whose common registers are one
    int BankSize = 0;                                 // from one RAM bank to the next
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
    void Reset(); // the program, the model and Events stay

    // Executes up to count instructions and takes them off it. True when the next one's address is marked in
    // stops and, unless stopsInCalls is set, no call made since CallDepth was 0 is still open.
    bool Execute(int &count, const std::vector<uint8_t> &stops, bool stopsInCalls);

    TCoreModel Model;
    std::vector<TInstruction> Program; // by address
    uint8_t Events = 0;                // any of them ends Execute before the next instruction

    uint8_t W = 0;
    uint16_t PC = 0;
    std::array<uint8_t, 512> FPlane{};
    std::array<uint8_t, 256> RPlane{}, ThirdPlane{};
    std::vector<uint16_t> Stack; // return addresses, the latest last
    bool StackOverflow = false, StackUnderflow = false;
    int CallDepth = 0;
    int DPH = -1, DPL = -1; // F-plane addresses of the table pointer, -1 when the program names none

    int Bank() const { return FPlane[STATUS] >> 5 & (Model.IsBanked ? 3 : 1); }
    int Page() const { return Model.IsBanked ? FPlane[PCLATH] >> 3 & 3 : FPlane[STATUS] >> 7; }

    // Addresses beyond the F-plane read 0 and ignore what is written.
    uint8_t Read(size_t address) const { return address < FPlane.size() ? FPlane[address] : 0; }
    void Write(size_t address, uint8_t value) {
        if (address >= FPlane.size()) return;
        FPlane[address] = value;
        if (Model.IsBanked) Mirror(address);
    }
    void SetStatus(uint8_t mask, uint8_t value) { Write(STATUS, (FPlane[STATUS] & ~mask) | value); }

private:
    // Registers that several banks of a banked chip have in common.
    void Mirror(size_t address) {
        constexpr unsigned inAllBanks = 1 << 0 | 1 << 2 | 1 << 3 | 1 << 4 | 1 << 10 | 1 << 11;
        const size_t offset = address & 0x7F;
        const uint8_t value = FPlane[address];
        if (offset >= 0x70 || (offset < 16 && inAllBanks >> offset & 1))
            FPlane[offset] = FPlane[offset + 0x80] = FPlane[offset + 0x100] = FPlane[offset + 0x180] = value;
        else if (offset == 1)
            FPlane[address ^ 0x100] = value;
    }
};
