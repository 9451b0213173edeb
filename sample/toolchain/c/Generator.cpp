#include "sample/toolchain/c/Generator.h"

#include <algorithm>

#include "sample/toolchain/c/Preprocessor.h"
#include "tools/common/Text.h"

namespace {

using TKind = TExpression::TKind;
using TExpressionRef = const TExpression &;

// One byte of a value: a number for the instruction itself, or the register that holds it.
struct TByte {
    bool isLiteral = false;
    std::string text;
    int number = -1; // of a literal that is known here
};

// A value whose bytes instructions can name: a number, an address, or registers one behind the other.
struct TValue {
    bool isLiteral = false;
    std::string label;
    std::int64_t number = 0; // added to the label
    int size = 0;
    bool isSigned = false;

    std::string Text(std::int64_t offset = 0) const {
        const auto sum = number + offset;
        if (label.empty()) return Format("0x%02X", static_cast<unsigned>(sum));
        return sum == 0 ? label : label + Format("%+lld", static_cast<long long>(sum));
    }
    TByte Byte(int index) const {
        if (isLiteral && !label.empty())
            return index < 2 ? TByte{true, (index ? "high(" : "low(") + Text() + ")"} : TByte{true, "0", 0};
        if (!isLiteral && index < size) return {false, Text(index)};
        const int byte = isLiteral ? static_cast<int>(number >> 8 * std::min(index, 7) & 0xFF) : 0;
        return {true, Format("0x%02X", static_cast<unsigned>(byte)), byte};
    }
    bool IsSame(const TValue &other) const {
        return !isLiteral && !other.isLiteral && label == other.label && number == other.number;
    }
};

// Where a value is kept.
struct TPlace {
    enum TSpace { Direct, Pointed, RPlane, Rom };
    TSpace space = Direct;
    TValue registers;                     // when the address is known
    const TExpression *pointer = nullptr; // otherwise the address is computed whenever it is needed
    std::int64_t offset = 0;              // added to the pointer
    int bit = 0, width = 0;               // of a bit or bit field
};

struct TSimpleType {
    int size;
    bool isSigned;
};

constexpr int PointerBank = 0x80; // a pointer reaches the second RAM bank from here on
const std::string Carry = "STATUS,CARRY", Zero = "STATUS,ZERO";

class TGenerator {
public:
    explicit TGenerator(const TProgram &program) : m_Program(program) {}
    TMachineCode Run();

private:
    // ---- Output
    void Emit(const std::string &mnemonic, const std::string &operands = "") {
        m_Code.instructions.push_back({"", mnemonic, operands, m_Position});
    }
    void Mark(const std::string &label) { m_Code.instructions.push_back({label, "", "", m_Position}); }
    std::string NewLabel() { return Format("%s?%d", m_Prefix.c_str(), ++m_LabelCount); }
    void Goto(const std::string &label) { Emit("goto", label); }

    TValue Temporary(int size, bool isSigned = false) {
        const TValue result{false, m_Prefix + "?temp", m_Temporaries, size, isSigned};
        m_Temporaries += size;
        m_MostTemporaries = std::max(m_MostTemporaries, m_Temporaries);
        return result;
    }
    static TValue Named(const std::string &label, int size) { return {false, label, 0, size, false}; }
    static TValue Literal(std::int64_t number, int size) { return {true, "", number, size, number < 0}; }

    // ---- Bytes
    void Load(const TByte &byte) { Emit(byte.isLiteral ? "movlw" : "movfw", byte.text); }
    void WithW(const std::string &operation, const TByte &byte) { // the result is in W
        Emit(operation + (byte.isLiteral ? "lw" : "wf"), byte.text + (byte.isLiteral ? "" : ",W"));
    }
    void LoadWithCarry(const TByte &byte, bool isBorrow);
    void Copy(const TValue &from, const TValue &to);

    // ---- Places
    TPlace PlaceOf(TExpressionRef e);
    static TPlace PlaceOf(const TVariable &variable);
    static TPlace OfType(TPlace place, const TType &type);
    void Point(const TPlace &place);
    void NextByte(const TPlace &place);
    void Read(const TPlace &place, const TValue &target);
    void Write(const TPlace &place, const TValue &value);
    void WriteBits(const TPlace &place, const TValue &value);

    // ---- Expressions
    TValue ValueOf(TExpressionRef e, int size);
    void Into(TExpressionRef e, const TValue &target);
    void BinaryInto(TExpressionRef e, const TValue &target);
    void Add(const TValue &target, const TValue &value, bool subtract);
    void Combine(const std::string &op, const TValue &target, const TValue &value);
    void Shift(const TValue &target, const TValue &count, bool toRight);
    void MultiplyBy(const TValue &target, std::int64_t factor);
    void CallRuntime(const std::string &routine, TExpressionRef e, int size, const TValue &target);
    TValue Assign(TExpressionRef e);
    void Call(TExpressionRef e);
    void Do(TExpressionRef e); // without a use for the value

    // ---- Conditions
    void JumpIf(TExpressionRef e, bool when, const std::string &label);
    void Compare(TExpressionRef e, bool when, const std::string &label);
    void JumpIfEqual(const TValue &a, const TValue &b, int size, bool when, const std::string &label);
    void JumpIfFlag(const std::string &flag, bool when, const std::string &label) {
        Emit(when ? "btfsc" : "btfss", flag);
        Goto(label);
    }

    // ---- Statements
    void Statement(const TStatement &statement);
    void Loop(const TStatement &loop);
    void Switch(const TStatement &statement);
    void Clear(const std::string &label, int bytes);
    void Initialize(const TVariable &variable);
    void Function(const TFunction &function);
    void Constants(const TVariable &variable);
    void Startup();

    const TProgram &m_Program;
    TMachineCode m_Code;
    TPosition m_Position;
    std::string m_Prefix; // of the present function's labels
    int m_LabelCount = 0, m_Temporaries = 0, m_MostTemporaries = 0;
    const TFunction *m_Function = nullptr;
    std::string m_Break, m_Continue;
    std::map<const TStatement *, std::string> m_Cases;
};

const TValue Fsr{false, "FSR", 0, 1, false}, TablePointer{false, "DPL", 0, 2, false};

int LevelOf(TExpressionRef e) {
    return e.kind == TKind::Binary ? Precedence({TToken::Mark, e.op, 0, {}, false, false, {}}) : 0;
}
bool IsComparison(TExpressionRef e) { return LevelOf(e) == 6 || LevelOf(e) == 7; }
bool IsLogic(TExpressionRef e) { return LevelOf(e) == 1 || LevelOf(e) == 2; }

// The smallest type that has room for every value of the expression: small numbers need small code.
TSimpleType Narrowest(TExpressionRef e) {
    const TSimpleType own{e.type->Size(), e.type->isSigned};
    if (e.IsNumber()) {
        for (const int size : {1, 2})
            if (e.number >> 8 * size == 0) return {size, false};
        for (const int size : {1, 2})
            if (e.number >> (8 * size - 1) == -1) return {size, true};
        return own;
    }
    if (e.kind == TKind::Member && e.member->width > 0) return {(e.member->width + 7) / 8, false};
    if (e.kind == TKind::Convert && e.type->kind == TType::Integer) {
        const TSimpleType inner = Narrowest(*e.left);
        const bool fits = inner.isSigned == own.isSigned ? inner.size <= own.size
                                                         : !inner.isSigned && inner.size < own.size;
        return fits ? inner : own;
    }
    if (e.kind != TKind::Binary) return own;
    if (IsComparison(e) || IsLogic(e)) return {1, false};
    const TSimpleType left = Narrowest(*e.left), right = Narrowest(*e.right);
    if (e.op == ">>") return left;
    if (e.op == "&" && !left.isSigned && (right.isSigned || left.size < right.size)) return left;
    if (e.op == "&" && !right.isSigned) return right;
    if ((e.op == "|" || e.op == "^") && !left.isSigned && !right.isSigned)
        return left.size > right.size ? left : right;
    if ((e.op == "/" || e.op == "%") && !left.isSigned && !right.isSigned) return e.op == "/" ? left : right;
    return own;
}

// The variable of which the expression is a fixed part.
const TVariable *VariableOf(TExpressionRef e) {
    if (e.kind == TKind::Variable || (e.kind == TKind::Dereference && e.left->kind == TKind::Number))
        return e.kind == TKind::Variable ? e.variable : e.left->variable;
    return e.kind == TKind::Member || e.kind == TKind::Convert ? VariableOf(*e.left) : nullptr;
}

// Whether the value can grow in the variable itself: everything is read before the variable changes, except
// operands on the right that stand where they are.
bool CanGrowIn(const TVariable *variable, TExpressionRef e) {
    if (e.kind == TKind::Condition) return CanGrowIn(variable, *e.right) && CanGrowIn(variable, *e.third);
    if (e.kind == TKind::Convert) return CanGrowIn(variable, *e.left);
    if (e.kind != TKind::Binary || IsComparison(e) || IsLogic(e)) return true;
    return VariableOf(*e.right) != variable && CanGrowIn(variable, *e.left);
}

bool HasCalls(TExpressionRef e) {
    if (e.kind == TKind::Call) return true;
    for (const TExpression *part : {e.left, e.right, e.third})
        if (part && HasCalls(*part)) return true;
    return false;
}

// ---- Bytes

// W = byte, plus 1 when the bytes before left a carry or borrow. A byte of 255 becomes 0 then and the next
// instruction must be left out: adding 256 changes nothing but the carry, which is set already.
void TGenerator::LoadWithCarry(const TByte &byte, bool isBorrow) {
    const std::string skip = isBorrow ? "btfss" : "btfsc", skipNot = isBorrow ? "btfsc" : "btfss";
    Load(byte);
    if (!byte.isLiteral) {
        Emit(skip, Carry);
        Emit("incfsz", byte.text + ",W");
    } else if (byte.number == 0xFF) {
        Emit(skipNot, Carry);
    } else {
        Emit(skip, Carry);
        Emit("movlw",
             byte.number >= 0 ? Format("0x%02X", static_cast<unsigned>(byte.number + 1)) : byte.text + "+1");
    }
}

void TGenerator::Copy(const TValue &from, const TValue &to) {
    const bool isShort = !from.isLiteral && from.isSigned && from.size < to.size;
    const int size = isShort ? from.size : to.size;
    std::string inW;
    for (int i = from.IsSame(to) ? std::min(from.size, size) : 0; i < size; ++i) {
        const TByte byte = from.Byte(i);
        if (byte.number == 0) {
            Emit("clrf", to.Text(i));
            continue;
        }
        if (byte.text != inW) Load(byte);
        inW = byte.text;
        Emit("movwf", to.Text(i));
    }
    for (int i = size; i < to.size; ++i) { // the sign fills the rest
        Emit("clrf", to.Text(i));
        Emit("btfsc", to.Text(size - 1) + ",7");
        Emit("decf", to.Text(i) + ",F");
    }
}

// ---- Places

TPlace TGenerator::PlaceOf(const TVariable &variable) {
    TPlace place;
    place.registers = {false, variable.address ? "" : variable.label, variable.address.value_or(0), 0, false};
    place.space = variable.place == TVariable::Rom      ? TPlace::Rom
                  : variable.place == TVariable::RPlane ? TPlace::RPlane
                                                        : TPlace::Direct;
    place.bit = variable.bit;
    place.width = variable.type->kind == TType::Bit;
    return OfType(place, *variable.type);
}

TPlace TGenerator::OfType(TPlace place, const TType &type) {
    place.registers.size = type.Size();
    place.registers.isSigned = type.isSigned;
    const bool isFar =
        !place.pointer && place.registers.label.empty() && place.registers.number >= PointerBank;
    if (place.space == TPlace::Direct && isFar) place.space = TPlace::Pointed;
    return place;
}

TPlace TGenerator::PlaceOf(TExpressionRef e) {
    if (e.kind == TKind::Variable) return PlaceOf(*e.variable);
    TPlace place;
    if (e.kind == TKind::Member) {
        place = PlaceOf(*e.left);
        (place.pointer ? place.offset : place.registers.number) += e.member->offset;
        place.bit = e.member->bit;
        place.width = e.member->width;
    } else if (e.left->kind == TKind::Number) { // a known address
        place.registers = ValueOf(*e.left, 2);
        place.registers.isLiteral = false;
        place.space = e.type->IsInRom() ? TPlace::Rom : TPlace::Direct;
    } else {
        place.pointer = e.left;
        place.space = e.type->IsInRom() ? TPlace::Rom : TPlace::Pointed;
    }
    return OfType(place, *e.type);
}

// Makes INDF, or the table instructions, reach the first byte of the place.
void TGenerator::Point(const TPlace &place) {
    const TValue &target = place.space == TPlace::Rom ? TablePointer : Fsr;
    if (place.pointer) {
        Into(*place.pointer, target);
        if (place.offset) Add(target, Literal(place.offset, target.size), false);
    } else {
        TValue address = place.registers;
        address.isLiteral = true;
        Copy(address, target);
    }
}

void TGenerator::NextByte(const TPlace &place) {
    if (place.space == TPlace::Pointed) return Emit("incf", "FSR,F");
    Emit("incf", "DPL,F");
    Emit("btfsc", Zero);
    Emit("incf", "DPH,F");
}

void TGenerator::Read(const TPlace &place, const TValue &target) {
    if (place.space == TPlace::Rom && target.IsSame(TablePointer)) { // it is needed to the last byte
        const TValue copy = Temporary(target.size);
        Read(place, copy);
        return Copy(copy, target);
    }
    TValue bytes = place.registers;
    if (place.width > 0) bytes.size = (place.bit + place.width + 7) / 8, bytes.isSigned = false;
    const int size = std::min(bytes.size, target.size);
    if (place.space == TPlace::Direct && place.width == 1) {
        Emit("clrf", target.Text());
        Emit("btfsc", bytes.Text() + Format(",%d", place.bit));
        Emit("incf", target.Text() + ",F");
        return Copy({false, target.label, target.number, 1, false}, target);
    }
    if (place.space == TPlace::Direct) {
        Copy(bytes, target);
    } else {
        if (place.space != TPlace::RPlane) Point(place);
        for (int i = 0; i < size; ++i) {
            if (i > 0 && place.space != TPlace::RPlane) NextByte(place);
            if (place.space == TPlace::RPlane)
                Emit("movrw", bytes.Text(i));
            else if (place.space == TPlace::Rom)
                Emit("tabrl");
            else
                Emit("movfw", "INDF");
            Emit("movwf", target.Text(i));
        }
        Copy({false, target.label, target.number, size, bytes.isSigned}, target);
    }
    if (place.width == 0) return;
    const TValue field{false, target.label, target.number, size, false};
    if (place.bit > 0) Shift(field, Literal(place.bit, 1), true);
    if (place.width % 8) Combine("&", field, Literal((1 << place.width) - 1, size));
}

void TGenerator::Write(const TPlace &place, const TValue &value) {
    if (place.width > 0) return WriteBits(place, value);
    if (place.space == TPlace::Direct) return Copy(value, place.registers);
    if (place.space == TPlace::Pointed) Point(place);
    for (int i = 0; i < place.registers.size; ++i) {
        if (i > 0 && place.space == TPlace::Pointed) NextByte(place);
        Load(value.Byte(i));
        if (place.space == TPlace::RPlane)
            Emit("movwr", place.registers.Text(i));
        else
            Emit("movwf", "INDF");
    }
}

// The other bits of the byte stay, and no bit changes on the way to its new value.
void TGenerator::WriteBits(const TPlace &place, const TValue &value) {
    if (place.space == TPlace::Pointed) Point(place);
    const bool isPointed = place.space == TPlace::Pointed, isRPlane = place.space == TPlace::RPlane;
    const TByte first = value.Byte(0);
    if (place.width == 1 && !isRPlane) {
        const std::string bit = (isPointed ? "INDF" : place.registers.Text()) + Format(",%d", place.bit);
        if (first.isLiteral) return Emit(first.number & 1 ? "bsf" : "bcf", bit);
        Emit("btfsc", first.text + ",0");
        Emit("bsf", bit);
        Emit("btfss", first.text + ",0");
        return Emit("bcf", bit);
    }
    int width = place.width;
    for (int i = 0; width > 0; ++i, width -= 8) {
        const unsigned mask = ((1u << std::min(width, 8)) - 1) << place.bit;
        const std::string byte = isPointed ? "INDF" : place.registers.Text(i);
        const TValue field = Temporary(1);
        Copy({value.isLiteral, value.label, value.isLiteral ? value.number >> 8 * i : value.number + i, 1,
              false},
             field);
        if (place.bit > 0) Shift(field, Literal(place.bit, 1), false);
        Combine("&", field, Literal(mask, 1));
        Emit(isRPlane ? "movrw" : "movfw", byte);
        Emit("andlw", Format("0x%02X", ~mask & 0xFF));
        Emit("iorwf", field.Text() + ",W");
        Emit(isRPlane ? "movwr" : "movwf", byte);
        if (isPointed && width > 8) NextByte(place);
    }
}

// ---- Expressions

// The value with that many bytes. It stands where it is when instructions can reach it there, else in a
// temporary place.
TValue TGenerator::ValueOf(TExpressionRef e, int size) {
    if (e.kind == TKind::Number) {
        TValue value = Literal(e.number, size);
        if (!e.variable) return value;
        if (!e.variable->address) value.label = e.variable->label;
        value.number += e.variable->address.value_or(0);
        return value;
    }
    if (e.kind == TKind::Convert && size <= e.type->Size() && e.type->kind != TType::Bit)
        return ValueOf(*e.left, size);
    if (e.kind == TKind::Variable || e.kind == TKind::Member || e.kind == TKind::Dereference) {
        const TPlace place = PlaceOf(e);
        const bool isLongEnough = place.registers.size >= size || !place.registers.isSigned;
        if (place.space == TPlace::Direct && place.width == 0 && isLongEnough) {
            TValue value = place.registers;
            value.size = std::min(size, value.size);
            return value;
        }
    }
    const TValue result = Temporary(size, e.type->isSigned);
    const int others = m_Temporaries;
    Into(e, result);
    m_Temporaries = others;
    return result;
}

void TGenerator::Into(TExpressionRef e, const TValue &target) {
    const int own = std::max(e.type->Size(), 1);
    switch (e.kind) {
    case TKind::Number:
        return Copy(ValueOf(e, target.size), target);
    case TKind::Variable:
    case TKind::Member:
    case TKind::Dereference:
        return Read(PlaceOf(e), target);
    case TKind::Convert:
        if (target.size > own) break;
        Into(*e.left, target);
        if (e.type->kind == TType::Bit) Combine("&", target, Literal(1, 1));
        return;
    case TKind::Binary:
        if (target.size <= own || Narrowest(e).size < own) return BinaryInto(e, target);
        break;
    case TKind::Condition: {
        const std::string other = NewLabel(), end = NewLabel();
        JumpIf(*e.left, false, other);
        Into(*e.right, target);
        Goto(end);
        Mark(other);
        Into(*e.third, target);
        return Mark(end);
    }
    case TKind::Assign: {
        const TValue value = Assign(e);
        return Copy(value, target);
    }
    case TKind::Post: {
        const TValue before = Temporary(target.size);
        Into(*e.left, before);
        Do(*e.right);
        return Copy(before, target);
    }
    case TKind::Comma:
        Do(*e.left);
        return Into(*e.right, target);
    case TKind::Call:
        Call(e);
        return Copy({false, "op1", 0, own, e.type->isSigned}, target);
    }
    // The value is computed in its own type and then becomes longer.
    TValue value = Temporary(own, e.type->isSigned);
    Into(e, value);
    Copy(value, target);
}

void TGenerator::BinaryInto(TExpressionRef e, const TValue &target) {
    if (IsComparison(e) || IsLogic(e)) {
        const std::string no = NewLabel(), end = NewLabel();
        JumpIf(e, false, no);
        Copy(Literal(1, target.size), target);
        Goto(end);
        Mark(no);
        Copy(Literal(0, target.size), target);
        return Mark(end);
    }
    if (e.op == "*" && e.right->IsNumber() && e.right->number > 0 && e.right->number < 256) {
        Into(*e.left, target);
        return MultiplyBy(target, e.right->number);
    }
    if (e.op == "*") return CallRuntime("multiply4", e, std::min(target.size, e.type->Size()), target);
    if (e.op == "/" || e.op == "%") {
        const bool isSigned =
            e.type->isSigned && (Narrowest(*e.left).isSigned || Narrowest(*e.right).isSigned);
        const std::string routine = e.op == "/" ? "divide4" : "remainder4";
        return CallRuntime(isSigned ? routine + "s" : routine, e, 4, target);
    }
    if (e.op == ">>") { // the bits that come in from above count
        const TSimpleType type = Narrowest(*e.left);
        const TValue count = ValueOf(*e.right, 1);
        TValue value = type.size > target.size ? Temporary(type.size) : target;
        value.isSigned = type.isSigned;
        Into(*e.left, value);
        Shift(value, count, true);
        return Copy(value, target);
    }
    const TValue right = ValueOf(*e.right, e.op == "<<" ? 1 : target.size);
    Into(*e.left, target);
    if (e.op == "+" || e.op == "-")
        Add(target, right, e.op == "-");
    else if (e.op == "<<")
        Shift(target, right, false);
    else
        Combine(e.op, target, right);
}

void TGenerator::Add(const TValue &target, const TValue &value, bool subtract) {
    const bool isOne = value.isLiteral && value.label.empty() && value.number == 1;
    if (isOne && (!subtract || target.size == 1)) {
        for (int i = 0; i < target.size; ++i) {
            if (i > 0) Emit("btfsc", Zero);
            Emit(subtract ? "decf" : "incf", target.Text(i) + ",F");
        }
        return;
    }
    const std::string operation = subtract ? "subwf" : "addwf";
    bool isFirst = true;
    for (int i = 0; i < target.size; ++i) {
        const TByte byte = value.Byte(i);
        if (isFirst && byte.number == 0) continue;
        if (isFirst)
            Load(byte);
        else
            LoadWithCarry(byte, subtract);
        Emit(operation, target.Text(i) + ",F");
        isFirst = false;
    }
}

void TGenerator::Combine(const std::string &op, const TValue &target, const TValue &value) {
    const std::string operation = op == "&" ? "andwf" : op == "|" ? "iorwf" : "xorwf";
    for (int i = 0; i < target.size; ++i) {
        const TByte byte = value.Byte(i);
        if (byte.number == (op == "&" ? 0xFF : 0)) continue;
        if (byte.number == 0) {
            Emit("clrf", target.Text(i));
        } else if (byte.number == 0xFF && op == "^") {
            Emit("comf", target.Text(i) + ",F");
        } else {
            Load(byte);
            Emit(operation, target.Text(i) + ",F");
        }
    }
}

void TGenerator::Shift(const TValue &target, const TValue &count, bool toRight) {
    auto once = [&] {
        if (toRight && target.isSigned)
            Emit("rlf", target.Text(target.size - 1) + ",W"); // the sign bit comes in again
        else
            Emit("bcf", Carry);
        for (int i = 0; i < target.size; ++i)
            Emit(toRight ? "rrf" : "rlf", target.Text(toRight ? target.size - 1 - i : i) + ",F");
    };
    if (count.isLiteral && count.number * (target.size + 1) <= 8) {
        for (int i = 0; i < count.number; ++i)
            once();
        return;
    }
    const TValue counter = Temporary(1);
    const std::string again = NewLabel(), end = NewLabel();
    Copy(count, counter);
    if (!count.isLiteral) {
        Emit("testz", counter.Text());
        JumpIfFlag(Zero, true, end);
    }
    Mark(again);
    once();
    Emit("decfsz", counter.Text() + ",F");
    Goto(again);
    Mark(end);
}

// Doubles, and adds the number again for every bit of the factor.
void TGenerator::MultiplyBy(const TValue &target, std::int64_t factor) {
    if (factor == 1) return;
    int bit = 7;
    while (!(factor >> bit & 1))
        --bit;
    const bool isPower = factor == std::int64_t(1) << bit;
    if (isPower) return Shift(target, Literal(bit, 1), false);
    const TValue number = Temporary(target.size);
    Copy(target, number);
    while (--bit >= 0) {
        Shift(target, Literal(1, 1), false);
        if (factor >> bit & 1) Add(target, number, false);
    }
}

// The routines of the library take op1 to op4 and arg1 to arg4 and leave their result in op1 to op4.
void TGenerator::CallRuntime(const std::string &routine, TExpressionRef e, int size, const TValue &target) {
    const int own = e.type->Size();
    TValue left = ValueOf(*e.left, std::min(size, own)), right = ValueOf(*e.right, std::min(size, own));
    for (TValue *value : {&left, &right})
        if (value->size == own) value->isSigned = e.type->isSigned;
    Copy(left, Named("op1", size));
    Copy(right, Named("arg1", size));
    Emit("call", routine);
    Copy({false, "op1", 0, std::min(own, 4), e.type->isSigned}, target);
}

void TGenerator::Call(TExpressionRef e) {
    const TFunction &function = *e.function;
    // Another call among the arguments may be one of the same function.
    const bool hasCalls = std::any_of(e.arguments.begin(), e.arguments.end(),
                                      [](auto *argument) { return HasCalls(*argument); });
    std::vector<TValue> values;
    for (std::size_t i = 0; i < e.arguments.size(); ++i) {
        const TVariable &parameter = *function.parameters[i];
        if (hasCalls)
            values.push_back(ValueOf(*e.arguments[i], parameter.type->Size()));
        else
            Into(*e.arguments[i], PlaceOf(parameter).registers);
    }
    for (std::size_t i = 0; i < values.size(); ++i)
        Copy(values[i], PlaceOf(*function.parameters[i]).registers);
    Emit("call", function.label);
}

// Gives the value that the place has afterwards.
TValue TGenerator::Assign(TExpressionRef e) {
    const TPlace place = PlaceOf(*e.left);
    const TVariable *variable = VariableOf(*e.left);
    if (place.space == TPlace::Direct && place.width == 0 && variable) {
        // A register of the chip must not show what lies between: only "x = x op y" is one instruction.
        const TExpression *value = e.right;
        while (value->kind == TKind::Convert)
            value = value->left;
        const bool isOneStep = value->kind == TKind::Binary && Contains("+-&|^", value->op) &&
                               place.registers.size == 1 && VariableOf(*value->left) == variable;
        if (CanGrowIn(variable, *e.right) && (!variable->address || isOneStep)) {
            Into(*e.right, place.registers);
            return place.registers;
        }
    }
    const TValue value = ValueOf(*e.right, place.registers.size);
    Write(place, value);
    return value;
}

void TGenerator::Do(TExpressionRef e) {
    if (e.kind == TKind::Assign) {
        Assign(e);
    } else if (e.kind == TKind::Call) {
        Call(e);
    } else if (e.kind == TKind::Convert) {
        Do(*e.left);
    } else if (e.kind == TKind::Post || e.kind == TKind::Comma) {
        if (e.kind == TKind::Comma) Do(*e.left);
        Do(*e.right);
    } else if (e.type->Size() > 0) { // reading a register may be what is wanted
        ValueOf(e, e.type->Size());
    }
}

// ---- Conditions

void TGenerator::JumpIf(TExpressionRef e, bool when, const std::string &label) {
    if (e.IsNumber()) {
        if ((e.number != 0) == when) Goto(label);
    } else if (IsLogic(e)) {
        const bool isDecided = e.op == "||"; // by the first operand that has this truth
        const std::string end = NewLabel();
        JumpIf(*e.left, isDecided, isDecided == when ? label : end);
        JumpIf(*e.right, when, label);
        Mark(end);
    } else if (IsComparison(e)) {
        Compare(e, when, label);
    } else if (e.kind == TKind::Convert && e.left->type->Size() <= e.type->Size()) {
        JumpIf(*e.left, when, label);
    } else {
        const bool isPlace = e.kind == TKind::Variable || e.kind == TKind::Member;
        const TPlace place = isPlace ? PlaceOf(e) : TPlace();
        if (place.width == 1 && place.space == TPlace::Direct)
            return JumpIfFlag(place.registers.Text() + Format(",%d", place.bit), when, label);
        const int size = Narrowest(e).size;
        JumpIfEqual(ValueOf(e, size), Literal(0, size), size, !when, label);
    }
}

void TGenerator::JumpIfEqual(const TValue &a, const TValue &b, int size, bool when,
                             const std::string &label) {
    const std::string end = NewLabel();
    for (int i = 0; i < size; ++i) {
        const TByte left = a.Byte(i), right = b.Byte(i);
        if (left.number >= 0 && left.number == right.number) continue;
        if (left.number >= 0 && right.number >= 0) { // never equal
            if (!when) Goto(label);
            return Mark(end);
        }
        if (right.number == 0 && !left.isLiteral) {
            Emit("testz", left.text);
        } else {
            Load(left);
            WithW("xor", right);
        }
        JumpIfFlag(Zero, false, when ? end : label);
    }
    if (when) Goto(label);
    Mark(end);
}

void TGenerator::Compare(TExpressionRef e, bool when, const std::string &label) {
    const TExpression *left = e.left, *right = e.right;
    if (right->IsNumber() && right->number == 0 && (e.op == "==" || e.op == "!="))
        return JumpIf(*left, when == (e.op == "!="), label);
    // Small operands are compared as such, when that gives the same result.
    TSimpleType type = Narrowest(*left);
    const TSimpleType other = Narrowest(*right);
    const bool fits =
        right->IsNumber() && type.isSigned && !other.isSigned && right->number >> (8 * type.size - 1) == 0;
    if (type.isSigned == other.isSigned)
        type.size = std::max(type.size, other.size);
    else if (!fits)
        type = {left->type->Size(), left->type->isSigned};

    TValue a = ValueOf(*left, type.size), b = ValueOf(*right, type.size);
    if (e.op == "==" || e.op == "!=") return JumpIfEqual(a, b, type.size, when == (e.op == "=="), label);
    if (type.isSigned && right->IsNumber() && right->number == 0 && (e.op == "<" || e.op == ">=") &&
        !a.isLiteral)
        return JumpIfFlag(a.Text(type.size - 1) + ",7", when == (e.op == "<"), label);

    // "a > b" is "b < a".
    if (e.op == ">" || e.op == "<=") std::swap(a, b);
    auto topOf = [&](const TValue &value) { // signed numbers count from -128 on
        TByte top = value.Byte(type.size - 1);
        if (!type.isSigned) return top;
        if (top.number >= 0) return TValue(Literal(top.number ^ 0x80, 1)).Byte(0);
        const TValue copy = Temporary(1);
        Load(top);
        Emit("xorlw", "0x80");
        Emit("movwf", copy.Text());
        return copy.Byte(0);
    };
    const TByte topA = topOf(a), topB = topOf(b);
    for (int i = 0; i < type.size; ++i) {
        const bool isTop = i == type.size - 1;
        const TByte minuend = isTop ? topA : a.Byte(i), subtrahend = isTop ? topB : b.Byte(i);
        if (i == 0)
            Load(subtrahend);
        else
            LoadWithCarry(subtrahend, true);
        WithW("sub", minuend);
    }
    const bool isLess = e.op == "<" || e.op == ">";
    JumpIfFlag(Carry, when != isLess, label); // set without a borrow: a >= b
}

// ---- Statements

void TGenerator::Statement(const TStatement &statement) {
    m_Position = statement.position;
    m_Temporaries = 0;
    switch (statement.kind) {
    case TStatement::Block:
        for (const TStatement *part : statement.body)
            Statement(*part);
        return;
    case TStatement::Expression:
        return Do(*statement.value);
    case TStatement::Initialize:
        if (statement.variable->type->kind > TType::Pointer)
            Clear(statement.variable->label, statement.variable->type->Size());
        return Initialize(*statement.variable);
    case TStatement::If: {
        const std::string other = NewLabel(), end = NewLabel();
        JumpIf(*statement.value, false, other);
        Statement(*statement.body[0]);
        if (statement.body.size() > 1) Goto(end);
        Mark(other);
        if (statement.body.size() > 1) Statement(*statement.body[1]);
        return Mark(end);
    }
    case TStatement::Loop:
        return Loop(statement);
    case TStatement::Switch:
        return Switch(statement);
    case TStatement::Case:
        return Mark(m_Cases[&statement]);
    case TStatement::Break:
        return Goto(m_Break);
    case TStatement::Continue:
        return Goto(m_Continue);
    case TStatement::Return:
        if (statement.value) Into(*statement.value, Named("op1", m_Function->result->Size()));
        return Emit(m_Function->isInterrupt ? "reti" : "ret");
    }
}

void TGenerator::Loop(const TStatement &loop) {
    const std::string outerBreak = m_Break, outerContinue = m_Continue, start = NewLabel();
    m_Break = NewLabel();
    m_Continue = NewLabel();
    Mark(start);
    if (!loop.testsLast && loop.value) JumpIf(*loop.value, false, m_Break);
    Statement(*loop.body[0]);
    Mark(m_Continue);
    m_Position = loop.position;
    m_Temporaries = 0;
    if (loop.step) Do(*loop.step);
    if (loop.testsLast)
        JumpIf(*loop.value, true, start);
    else
        Goto(start);
    Mark(m_Break);
    m_Break = outerBreak;
    m_Continue = outerContinue;
}

void TGenerator::Switch(const TStatement &statement) {
    const std::string outerBreak = m_Break;
    m_Break = NewLabel();
    const int size = statement.value->type->Size();
    const TValue value = ValueOf(*statement.value, size);
    std::string other = m_Break;
    for (const TStatement *part : statement.body[0]->body) {
        if (part->kind != TStatement::Case) continue;
        const std::string label = m_Cases[part] = NewLabel();
        if (part->isDefault)
            other = label;
        else
            JumpIfEqual(value, Literal(part->value->number, size), size, true, label);
    }
    Goto(other);
    Statement(*statement.body[0]);
    Mark(m_Break);
    m_Break = outerBreak;
}

void TGenerator::Clear(const std::string &label, int bytes) {
    const std::string again = NewLabel();
    Copy({true, label, 0, 1, false}, Fsr);
    Copy(Literal(bytes, 1), Named("op1", 1));
    Mark(again);
    Emit("clrf", "INDF");
    Emit("incf", "FSR,F");
    Emit("decfsz", "op1,F");
    Goto(again);
}

void TGenerator::Initialize(const TVariable &variable) {
    for (const TInitialValue &part : variable.values) {
        TPlace place = PlaceOf(variable);
        place.registers.number += part.offset;
        place = OfType(place, *part.type);
        place.bit = part.bit;
        place.width = part.type->kind == TType::Bit ? 1 : part.width;
        const bool isZero = part.value->IsNumber() && part.value->number == 0;
        if (isZero && variable.type->kind > TType::Pointer) continue; // it is cleared
        if (place.width == 0 && !HasCalls(*part.value))
            Into(*part.value, place.registers);
        else
            Write(place, ValueOf(*part.value, place.registers.size));
    }
}

void TGenerator::Function(const TFunction &function) {
    m_Function = &function;
    m_Prefix = function.label;
    m_LabelCount = m_MostTemporaries = 0;
    m_Position = function.position;
    Mark(function.label);
    Statement(*function.body);
    m_Position = function.end;
    const TInstruction &last = m_Code.instructions.back();
    if (!last.mnemonic.starts_with("ret")) Emit(function.isInterrupt ? "reti" : "ret");
    Mark(function.label + "?end");
    for (const auto *variables : {&function.parameters, &function.locals})
        for (const TVariable *variable : *variables)
            m_Code.ram.push_back({variable->label, variable->type->Size()});
    if (m_MostTemporaries > 0) m_Code.ram.push_back({m_Prefix + "?temp", m_MostTemporaries});
    if (function.vector)
        m_Code.vectors.push_back(
            {Format("0x%X", static_cast<unsigned>(*function.vector)), "goto", function.label, {}});
}

// Each byte is an instruction that also gives it to whoever calls it.
void TGenerator::Constants(const TVariable &variable) {
    std::vector<TByte> bytes(static_cast<std::size_t>(variable.type->Size()), Literal(0, 1).Byte(0));
    for (const TInitialValue &part : variable.values) {
        const TValue value = ValueOf(*part.value, part.type->Size());
        const int size = part.width ? (part.bit + part.width + 7) / 8 : part.type->Size();
        const std::int64_t field = (value.number & ((1 << part.width) - 1)) << part.bit;
        for (int i = 0; i < size; ++i) {
            TByte &byte = bytes[static_cast<std::size_t>(part.offset + i)];
            byte = part.width ? Literal(byte.number | (field >> 8 * i & 0xFF), 1).Byte(0) : value.Byte(i);
        }
    }
    Mark(variable.label);
    for (const TByte &byte : bytes)
        Emit("retlw", byte.text);
}

// The linker lets the program call this routine of every source before main.
void TGenerator::Startup() {
    m_Prefix = "init?" + m_Program.name;
    m_LabelCount = m_MostTemporaries = 0;
    Mark(m_Prefix);
    if (m_Code.clearedBytes > 0) Clear(m_Code.ram[0].label, m_Code.clearedBytes);
    for (const TVariable &variable : m_Program.variables)
        if (variable.isDefined && variable.place == TVariable::Ram) Initialize(variable);
    Emit("ret");
    if (m_MostTemporaries > 0) m_Code.ram.push_back({m_Prefix + "?temp", m_MostTemporaries});
}

TMachineCode TGenerator::Run() {
    for (const TVariable &variable : m_Program.variables) {
        if (!variable.isDefined || variable.place != TVariable::Ram) continue;
        m_Code.ram.push_back({variable.label, variable.type->Size()});
        m_Code.clearedBytes += variable.type->Size();
    }
    for (const TFunction &function : m_Program.functions) {
        if (!function.body) continue;
        Function(function);
        if (function.name == "main") m_Code.vectors.push_back({"0", "goto", "startup", {}});
    }
    m_Position = {};
    if (m_Code.clearedBytes > 0) Startup();
    for (const TVariable &variable : m_Program.variables)
        if (variable.isDefined && variable.place == TVariable::Rom) Constants(variable);
    return std::move(m_Code);
}

} // namespace

TMachineCode Generate(const TProgram &program) { return TGenerator(program).Run(); }
