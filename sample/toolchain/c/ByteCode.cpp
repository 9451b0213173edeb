#include "sample/toolchain/c/ByteCode.h"

#include <algorithm>

namespace fenncc {

// Loads W with the byte, plus 1 if the previous bytes left a carry or borrow. The next instruction must be
// the one that adds or subtracts W. If the byte is 255, the sum of 256 does not fit into W. The generated
// code then skips the next instruction, because adding or subtracting 256 would change neither the target
// nor the carry.
void TByteCode::LoadWithCarry(const TByte &byte, bool isBorrow) {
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

void TByteCode::Copy(const TValue &from, const TValue &to) {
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
    for (int i = size; i < to.size; ++i) { // fills the remaining bytes with the sign bit
        Emit("clrf", to.Text(i));
        Emit("btfsc", to.Text(size - 1) + ",7");
        Emit("decf", to.Text(i) + ",F");
    }
}

void TByteCode::Add(const TValue &target, const TValue &value, bool subtract) {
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

void TByteCode::Combine(const std::string &op, const TValue &target, const TValue &value) {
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

void TByteCode::Shift(const TValue &target, const TValue &count, bool toRight) {
    auto once = [&] {
        if (toRight && target.isSigned)
            Emit("rlf", target.Text(target.size - 1) + ",W"); // copies the sign bit to the carry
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
    EmitLabel(again);
    once();
    Emit("decfsz", counter.Text() + ",F");
    Goto(again);
    EmitLabel(end);
}

// Doubles the result for each bit of the factor, and adds the original number for each bit that is set.
void TByteCode::MultiplyBy(const TValue &target, std::int64_t factor) {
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

void TByteCode::JumpIfEqual(const TValue &a, const TValue &b, int size, bool when, const std::string &label) {
    const std::string end = NewLabel();
    for (int i = 0; i < size; ++i) {
        const TByte left = a.Byte(i), right = b.Byte(i);
        if (left.number >= 0 && left.number == right.number) continue;
        if (left.number >= 0 && right.number >= 0) { // two different constants
            if (!when) Goto(label);
            return EmitLabel(end);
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
    EmitLabel(end);
}

void TByteCode::Clear(const std::string &label, int bytes) {
    const std::string again = NewLabel();
    Copy({true, label, 0, 1, false}, Fsr);
    Copy(Literal(bytes, 1), Named("op1", 1));
    EmitLabel(again);
    Emit("clrf", "INDF");
    Emit("incf", "FSR,F");
    Emit("decfsz", "op1,F");
    Goto(again);
}

void TByteCode::JumpIfLess(const TValue &a, const TValue &b, int size, bool isSigned, bool when,
                           const std::string &label) {
    // Adds 128 to signed numbers, so that they can be compared as unsigned numbers.
    auto topOf = [&](const TValue &value) {
        const TByte top = value.Byte(size - 1);
        if (!isSigned) return top;
        if (top.number >= 0) return Literal(top.number ^ 0x80, 1).Byte(0);
        const TValue copy = Temporary(1);
        Load(top);
        Emit("xorlw", "0x80");
        Emit("movwf", copy.Text());
        return copy.Byte(0);
    };
    const TByte topA = topOf(a), topB = topOf(b);
    for (int i = 0; i < size; ++i) {
        const TByte subtrahend = i == size - 1 ? topB : b.Byte(i);
        if (i == 0)
            Load(subtrahend);
        else
            LoadWithCarry(subtrahend, true);
        WithW("sub", i == size - 1 ? topA : a.Byte(i));
    }
    JumpIfFlag(Carry, !when, label); // the carry is set if there was no borrow
}

} // namespace fenncc
