// Part of TCore: the instructions, and the loop that executes the program.
#include "ide/emulator/Core.h"

#include <unordered_map>

// Most register instructions have two forms. The normal form, such as ADDWF, uses the register in the
// selected RAM bank. The form with an "X", such as ADDWX, does not depend on the selected bank. In both
// forms, operand 0 means the register that FSR points to.
//
// The following classes are template arguments of the instructions. They determine which register the operand
// means, and how it is read and written.

// The base of the classes that work for all registers, including those with a special function, such as PCL.
struct TRegister {
    static uint8_t Read(const TCore &core, size_t address) { return core.Read(address); }
    static void Write(TCore &core, size_t address, uint8_t value) { core.Write(address, value); }
    // Stores a result in the register or in W, and returns the address of the next instruction. Writing a new
    // value to PCL is a jump within the current block of 256 program words.
    static uint16_t Store(TCore &core, uint16_t pc, size_t address, bool toRegister, uint8_t value) {
        if (!toRegister) {
            core.W = value;
            return pc + 1;
        }
        core.Write(address, value);
        const bool isJump = core.PhysicalAddress(address) == TCore::PCL && value != uint8_t(pc + 1);
        return isJump ? (pc & 0xFF00) | value : pc + 1;
    }
};

struct TBanked : TRegister { // the normal form
    static size_t Address(const TCore &core, uint32_t f) {
        const size_t address = f ? f : core.FPlane[TCore::FSR];
        return address < size_t(core.Model().FirstBankedAddress) ? address : address + core.BankStart();
    }
};

struct TLinear : TRegister { // the form with an "X"
    static size_t Address(const TCore &core, uint32_t f) { return f ? f : core.FPlane[TCore::FSR]; }
};

// Like TLinear, but if bit 7 of STATUS is set, FSR points to the upper half of the F-plane.
struct TMoveX : TRegister {
    static size_t Address(const TCore &core, uint32_t f) {
        return f ? f : core.FPlane[TCore::FSR] + (core.FPlane[TCore::STATUS] & 0x80 ? 256 : 0);
    }
};

struct TPlainByte { // for TInstructionKind::OnPlainByte
    static size_t Address(const TCore &core, int f) {
        return uint16_t(f) + (f & InEachBank ? core.BankStart() : 0);
    }
    static uint8_t Read(const TCore &core, size_t address) { return core.FPlane[address]; }
    static void Write(TCore &core, size_t address, uint8_t value) { core.FPlane[address] = value; }
    static uint16_t Store(TCore &core, uint16_t pc, size_t address, bool toRegister, uint8_t value) {
        (toRegister ? core.FPlane[address] : core.W) = value;
        return pc + 1;
    }
};

// ---- Arithmetic

struct TResult {
    uint8_t Value;
    uint8_t Affects; // mask of the STATUS flags that the operation changes
    uint8_t Flags;   // the new values of these flags
};

static constexpr uint8_t ZeroFlag(uint8_t value) { return value == 0 ? TCore::Z : 0; }
static constexpr TResult WithZero(uint8_t value) { return {value, TCore::Z, ZeroFlag(value)}; }

// Sets C if "sum" does not fit into 8 bits. Sets DC if "nibbles", the sum of the lower four bits of both
// operands, does not fit into 4 bits.
static constexpr TResult WithCarries(unsigned sum, unsigned nibbles) {
    const uint8_t carries = (sum > 0xFF ? TCore::C : 0) | (nibbles > 0xF ? TCore::DC : 0);
    return {uint8_t(sum), TCore::C | TCore::DC | TCore::Z, uint8_t(ZeroFlag(sum) | carries)};
}

using TOperation = TResult (*)(unsigned w, unsigned x, bool carry);

static constexpr TResult Add(unsigned w, unsigned x, bool) {
    return WithCarries(w + x, (w & 0xF) + (x & 0xF));
}
// Subtracts w from x. The flags C and DC are set if there is no borrow.
static constexpr TResult Subtract(unsigned w, unsigned x, bool) {
    return WithCarries(0x100 + x - w, 0x10 + (x & 0xF) - (w & 0xF));
}
static constexpr TResult And(unsigned w, unsigned x, bool) { return WithZero(w & x); }
static constexpr TResult Or(unsigned w, unsigned x, bool) { return WithZero(w | x); }
static constexpr TResult Xor(unsigned w, unsigned x, bool) { return WithZero(w ^ x); }
static constexpr TResult Complement(unsigned, unsigned x, bool) { return WithZero(~x); }
static constexpr TResult Increment(unsigned, unsigned x, bool) { return WithZero(x + 1); }
static constexpr TResult Decrement(unsigned, unsigned x, bool) { return WithZero(x - 1); }
static constexpr TResult RotateLeft(unsigned, unsigned x, bool carry) {
    return {uint8_t(x << 1 | carry), TCore::C, uint8_t(x >> 7)};
}
static constexpr TResult RotateRight(unsigned, unsigned x, bool carry) {
    return {uint8_t(x >> 1 | carry << 7), TCore::C, uint8_t(x & 1)};
}
static constexpr TResult Swap(unsigned, unsigned x, bool) { return {uint8_t(x << 4 | x >> 4), 0, 0}; }

static TResult Compute(const TCore &core, TOperation operation, uint8_t x) {
    return operation(core.W, x, core.FPlane[TCore::STATUS] & TCore::C);
}

// The second operand of an instruction is the destination of the result: 0 for W, 1 for the register. If it
// is missing (-1), the destination depends on the instruction.
enum TMissingDestination { MeansW, MeansRegister };

template <class TForm, TOperation Operation, TMissingDestination Missing>
static uint16_t OnRegister(TCore &core, uint16_t pc, int f, int d) {
    const size_t address = TForm::Address(core, f);
    const TResult result = Compute(core, Operation, TForm::Read(core, address));
    core.SetFlags(result.Affects, result.Flags);
    return TForm::Store(core, pc, address, Missing == MeansW ? d > 0 : d != 0, result.Value);
}

// Like OnRegister<..., And, MeansW>, but writes the Z flag after the result. This makes a difference if the
// destination is STATUS.
template <class TForm> static uint16_t AndRegister(TCore &core, uint16_t pc, int f, int d) {
    const size_t address = TForm::Address(core, f);
    const TResult result = Compute(core, And, TForm::Read(core, address));
    const uint16_t next = TForm::Store(core, pc, address, d > 0, result.Value);
    core.SetFlags(result.Affects, result.Flags);
    return next;
}

template <TOperation Operation> static uint16_t OnLiteral(TCore &core, uint16_t pc, int k, int) {
    const TResult result = Compute(core, Operation, k & 0xFF);
    core.SetFlags(result.Affects, result.Flags);
    core.W = result.Value;
    return pc + 1;
}

// ---- Single registers

template <class TForm, int Difference>
static uint16_t CountAndSkipIfZero(TCore &core, uint16_t pc, int f, int d) {
    const size_t address = TForm::Address(core, f);
    const uint8_t value = TForm::Read(core, address) + Difference;
    return TForm::Store(core, pc, address, d > 0, value) + (value == 0);
}

static uint8_t BitMask(int bit) { return bit >= 0 && bit < 8 ? 1 << bit : 0; }

template <class TForm> static uint16_t ClearBit(TCore &core, uint16_t pc, int f, int bit) {
    const size_t address = TForm::Address(core, f);
    return TForm::Store(core, pc, address, true, TForm::Read(core, address) & ~BitMask(bit));
}

template <class TForm> static uint16_t SetBit(TCore &core, uint16_t pc, int f, int bit) {
    const size_t address = TForm::Address(core, f);
    return TForm::Store(core, pc, address, true, TForm::Read(core, address) | BitMask(bit));
}

template <class TForm, bool Value> static uint16_t SkipIfBit(TCore &core, uint16_t pc, int f, int bit) {
    const bool isSet = TForm::Read(core, TForm::Address(core, f)) & BitMask(bit);
    return pc + (isSet == Value ? 2 : 1);
}

template <class TForm> static uint16_t Clear(TCore &core, uint16_t pc, int f, int) {
    TForm::Write(core, TForm::Address(core, f), 0);
    core.SetFlags(TCore::Z, TCore::Z);
    return pc + 1;
}

template <class TForm> static uint16_t Test(TCore &core, uint16_t pc, int f, int) {
    core.SetFlags(TCore::Z, ZeroFlag(TForm::Read(core, TForm::Address(core, f))));
    return pc + 1;
}

// ---- Moves

template <class TForm> static uint16_t MoveFromRegister(TCore &core, uint16_t pc, int f, int d) {
    const uint8_t value = TForm::Read(core, TForm::Address(core, f));
    if (core.Model().IsBanked && d == 1)
        core.SetFlags(TCore::Z, ZeroFlag(value));
    else
        core.W = value;
    return pc + 1;
}

template <class TForm> static uint16_t MoveToRegister(TCore &core, uint16_t pc, int f, int) {
    return TForm::Store(core, pc, TForm::Address(core, f), true, core.W);
}

static uint16_t MOVLW(TCore &core, uint16_t pc, int k, int) {
    core.W = k;
    return pc + 1;
}

static uint16_t CLRW(TCore &core, uint16_t pc, int, int) {
    core.W = 0;
    core.SetFlags(TCore::Z, TCore::Z);
    return pc + 1;
}

static uint32_t RPlaneAddress(const TCore &core, int r) {
    return r == 0 && core.Model().RsrAddress >= 0 ? core.Read(core.Model().RsrAddress) : r;
}

static uint16_t MOVWR(TCore &core, uint16_t pc, int r, int) {
    const uint32_t address = RPlaneAddress(core, r);
    if (address < core.RPlane.size()) core.RPlane[address] = core.W;
    return pc + 1;
}

static uint16_t MOVRW(TCore &core, uint16_t pc, int r, int) {
    const uint32_t address = RPlaneAddress(core, r);
    core.W = address < core.RPlane.size() ? core.RPlane[address] : 0;
    return pc + 1;
}

// Returns the program word that the table pointer points to.
static uint16_t TableWord(const TCore &core) {
    if (core.DPH < 0 || core.DPL < 0) return core.ProgramWord(0);
    return core.ProgramWord(core.Read(core.DPH) << 8 | core.Read(core.DPL));
}

static uint16_t TABRL(TCore &core, uint16_t pc, int, int) {
    core.W = TableWord(core);
    return pc + 1;
}

static uint16_t TABRH(TCore &core, uint16_t pc, int, int) {
    core.W = TableWord(core) >> 8;
    return pc + 1;
}

// ---- Jumps

// Adds the selected ROM page to the operand of a jump.
static uint16_t JumpTarget(const TCore &core, uint16_t target) {
    const TCoreModel &model = core.Model();
    return core.FPlane[model.PageRegister] & model.PageMask ? target + model.PageSize : target;
}

// On banked chips, the operand of a long jump already contains the ROM page.
static uint16_t LongJumpTarget(const TCore &core, int target) {
    return core.Model().IsBanked ? target : JumpTarget(core, target);
}

static uint16_t GOTO(TCore &core, uint16_t, int target, int) { return JumpTarget(core, target); }
static uint16_t LGOTO(TCore &core, uint16_t, int target, int) { return LongJumpTarget(core, target); }

static void PushReturnAddress(TCore &core, uint16_t address) {
    if (core.Stack.size() >= size_t(core.Model().StackLevels)) {
        core.Stack.erase(core.Stack.begin());
        core.StackOverflow = true;
        core.Events |= TCore::StackError;
    }
    core.Stack.push_back(address);
    ++core.CallDepth;
}

static uint16_t CALL(TCore &core, uint16_t pc, int target, int) {
    PushReturnAddress(core, pc + 1);
    return JumpTarget(core, target);
}

static uint16_t LCALL(TCore &core, uint16_t pc, int target, int) {
    PushReturnAddress(core, pc + 1);
    return LongJumpTarget(core, target);
}

static uint16_t RET(TCore &core, uint16_t pc, int, int) {
    if (core.Stack.empty()) {
        core.StackUnderflow = true;
        core.Events |= TCore::StackError;
        return pc;
    }
    core.StackUnderflow = core.StackOverflow = false;
    if (core.CallDepth > 0) --core.CallDepth;
    const uint16_t next = core.Stack.back();
    core.Stack.pop_back();
    return next;
}

static uint16_t RETLW(TCore &core, uint16_t pc, int k, int) {
    core.W = k;
    return RET(core, pc, 0, 0);
}

// ---- The rest

static uint16_t NOP(TCore &, uint16_t pc, int, int) { return pc + 1; }

static uint16_t SLEEP(TCore &core, uint16_t pc, int, int) {
    core.SetFlags(TCore::PowerDown | TCore::TimeOut, TCore::PowerDown);
    return pc + 1;
}

static uint16_t CLRWDT(TCore &core, uint16_t pc, int, int) {
    core.SetFlags(TCore::PowerDown | TCore::TimeOut, 0);
    return pc + 1;
}

const TInstructionKind *FindInstruction(std::string_view mnemonic) {
    static const std::unordered_map<std::string_view, TInstructionKind> InstFuns_map = {
        {"ADDWF", {OnRegister<TBanked, Add, MeansW>, OnRegister<TPlainByte, Add, MeansW>}},
        {"ADDWX", {OnRegister<TLinear, Add, MeansW>}},
        {"ADDLW", {OnLiteral<Add>}},
        {"SUBWF",
         {OnRegister<TBanked, Subtract, MeansRegister>, OnRegister<TPlainByte, Subtract, MeansRegister>}},
        {"SUBWX", {OnRegister<TLinear, Subtract, MeansRegister>}},
        {"SUBLW", {OnLiteral<Subtract>}},
        {"ANDWF", {AndRegister<TBanked>, AndRegister<TPlainByte>}},
        {"ANDWX", {AndRegister<TLinear>}},
        {"ANDLW", {OnLiteral<And>}},
        {"IORWF", {OnRegister<TBanked, Or, MeansRegister>, OnRegister<TPlainByte, Or, MeansRegister>}},
        {"IORWX", {OnRegister<TLinear, Or, MeansRegister>}},
        {"IORLW", {OnLiteral<Or>}},
        {"XORWF", {OnRegister<TBanked, Xor, MeansRegister>, OnRegister<TPlainByte, Xor, MeansRegister>}},
        {"XORWX", {OnRegister<TLinear, Xor, MeansRegister>}},
        {"XORLW", {OnLiteral<Xor>}},
        {"COMF", {OnRegister<TBanked, Complement, MeansW>, OnRegister<TPlainByte, Complement, MeansW>}},
        {"COMX", {OnRegister<TLinear, Complement, MeansW>}},
        {"INCF", {OnRegister<TBanked, Increment, MeansW>, OnRegister<TPlainByte, Increment, MeansW>}},
        {"INCX", {OnRegister<TLinear, Increment, MeansW>}},
        {"DECF", {OnRegister<TBanked, Decrement, MeansW>, OnRegister<TPlainByte, Decrement, MeansW>}},
        {"DECX", {OnRegister<TLinear, Decrement, MeansW>}},
        {"RLF",
         {OnRegister<TBanked, RotateLeft, MeansRegister>, OnRegister<TPlainByte, RotateLeft, MeansRegister>}},
        {"RLX", {OnRegister<TLinear, RotateLeft, MeansRegister>}},
        {"RRF",
         {OnRegister<TBanked, RotateRight, MeansRegister>,
          OnRegister<TPlainByte, RotateRight, MeansRegister>}},
        {"RRX", {OnRegister<TLinear, RotateRight, MeansRegister>}},
        {"SWAPF", {OnRegister<TBanked, Swap, MeansRegister>, OnRegister<TPlainByte, Swap, MeansRegister>}},
        {"SWAPX", {OnRegister<TLinear, Swap, MeansRegister>}},
        {"INCFSZ", {CountAndSkipIfZero<TBanked, 1>, CountAndSkipIfZero<TPlainByte, 1>}},
        {"INCXSZ", {CountAndSkipIfZero<TLinear, 1>}},
        {"DECFSZ", {CountAndSkipIfZero<TBanked, -1>, CountAndSkipIfZero<TPlainByte, -1>}},
        {"DECXSZ", {CountAndSkipIfZero<TLinear, -1>}},
        {"BCF", {ClearBit<TBanked>, ClearBit<TPlainByte>}},
        {"BCX", {ClearBit<TLinear>}},
        {"BSF", {SetBit<TBanked>, SetBit<TPlainByte>}},
        {"BSX", {SetBit<TLinear>}},
        {"BTFSC", {SkipIfBit<TBanked, false>, SkipIfBit<TPlainByte, false>}},
        {"BTXSC", {SkipIfBit<TLinear, false>}},
        {"BTFSS", {SkipIfBit<TBanked, true>, SkipIfBit<TPlainByte, true>}},
        {"BTXSS", {SkipIfBit<TLinear, true>}},
        {"CLRF", {Clear<TBanked>, Clear<TPlainByte>}},
        {"CLRX", {Clear<TLinear>}},
        {"CLRW", {CLRW}},
        {"TESTZ", {Test<TBanked>, Test<TPlainByte>}},
        {"TSTF", {Test<TBanked>, Test<TPlainByte>}},
        {"TSTX", {Test<TLinear>}},
        {"MOVF", {MoveFromRegister<TBanked>, MoveFromRegister<TPlainByte>}},
        {"MOVFW", {MoveFromRegister<TBanked>, MoveFromRegister<TPlainByte>}},
        {"MOVX", {MoveFromRegister<TMoveX>}},
        {"MOVXW", {MoveFromRegister<TMoveX>}},
        {"MOVWF", {MoveToRegister<TBanked>, MoveToRegister<TPlainByte>}},
        {"MOVWX", {MoveToRegister<TMoveX>}},
        {"MOVLW", {MOVLW}},
        {"MOVWR", {MOVWR}},
        {"MOVRW", {MOVRW}},
        {"TABRL", {TABRL}},
        {"TABRH", {TABRH}},
        {"CALL", {CALL}},
        {"LCALL", {LCALL}},
        {"GOTO", {GOTO}},
        {"LGOTO", {LGOTO}},
        {"RET", {RET}},
        {"RETI", {RET}},
        {"RETLW", {RETLW}},
        {"NOP", {NOP}},
        {"SLEEP", {SLEEP}},
        {"CLRWDT", {CLRWDT}},
    };
    const auto found = InstFuns_map.find(mnemonic);
    return found == InstFuns_map.end() ? nullptr : &found->second;
}

// ---- The loop over the program

// Does the same as instruction.Execute(...), but first compares the function with the most frequent functions
// and calls these directly. In a long program, the computer's processor predicts the comparisons well, but
// can hardly predict a call through a pointer with dozens of targets. Such calls would take half of the time.
// The list is short, because the comparisons also take some time.
template <TExecute... Frequent>
static uint16_t CallOneOf(const TInstruction &instruction, TCore &core, uint16_t pc) {
    uint16_t next = 0;
    const auto isDone = [&](TExecute execute) {
        if (instruction.Execute != execute) return false;
        next = execute(core, pc, instruction.A, instruction.B);
        return true;
    };
    if ((isDone(Frequent) || ...)) return next;
    return instruction.Execute(core, pc, instruction.A, instruction.B);
}

static uint16_t Call(const TInstruction &instruction, TCore &core, uint16_t pc) {
    return CallOneOf<MoveToRegister<TPlainByte>, MoveFromRegister<TPlainByte>, MOVLW, GOTO,
                     SkipIfBit<TPlainByte, false>, SkipIfBit<TPlainByte, true>,
                     OnRegister<TPlainByte, Add, MeansW>, CountAndSkipIfZero<TPlainByte, -1>>(instruction,
                                                                                              core, pc);
}

bool TCore::Execute(int &count, const std::vector<uint8_t> &stops, bool stopsInCalls) {
    SelectBank();
    const TInstruction *program = m_Program.data();
    const uint8_t *isStop = stops.data();
    uint16_t pc = PC;
    int left = count;
    bool reached = false;
    for (; left > 0 && !reached && !Events; --left) {
        FPlane[PCL] = pc + 1;
        const TInstruction &instruction = program[pc];
        pc = Call(instruction, *this, pc);
        reached = isStop[pc] && (stopsInCalls || CallDepth == 0);
    }
    PC = pc;
    FPlane[PCL] = pc + 1;
    count = left;
    return reached;
}
