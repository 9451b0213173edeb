#pragma once

#include "sample/toolchain/c/Generator.h"
#include "tools/common/Text.h"

namespace fenncc {

// One byte of a value: a constant operand, or the register that contains the byte.
struct TByte {
    bool isLiteral = false;
    std::string text;
    int number = -1; // value of a literal; -1: unknown before linking
};

// A value that instructions can access directly: a number, an address, or consecutive registers.
struct TValue {
    bool isLiteral = false;
    std::string label;
    std::int64_t number = 0; // added to the label, if there is one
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
    bool Overlaps(const TValue &other) const { // both values must be in registers
        return label == other.label && number < other.number + other.size && other.number < number + size;
    }
};

inline const TValue Fsr{false, "FSR", 0, 1, false};
inline const std::string Carry = "STATUS,CARRY", Zero = "STATUS,ZERO";

// At the end of its scope, an object of this class frees the temporary locations that have been allocated
// since its construction.
class TTemporaries {
public:
    explicit TTemporaries(int &taken) : m_Taken(taken), m_Before(taken) {}
    ~TTemporaries() { m_Taken = m_Before; }

private:
    int &m_Taken;
    const int m_Before;
};

// Generates instructions for values of any size, byte by byte.
class TByteCode {
protected:
    void Emit(const std::string &mnemonic, const std::string &operands = "") {
        m_Code.instructions.push_back({"", mnemonic, operands, m_Position});
    }
    void EmitLabel(const std::string &label) { m_Code.instructions.push_back({label, "", "", m_Position}); }
    std::string NewLabel() { return Format("%s?L%d", m_Prefix.c_str(), ++m_LabelCount); }
    void Goto(const std::string &label) { Emit("goto", label); }

    TValue Temporary(int size, bool isSigned = false) {
        const TValue result{false, m_Prefix + "?temp", m_Temporaries, size, isSigned};
        m_Temporaries += size;
        m_MostTemporaries = std::max(m_MostTemporaries, m_Temporaries);
        return result;
    }
    static TValue Named(const std::string &label, int size) { return {false, label, 0, size, false}; }
    static TValue Literal(std::int64_t number, int size) { return {true, "", number, size, number < 0}; }

    void Load(const TByte &byte) { Emit(byte.isLiteral ? "movlw" : "movfw", byte.text); }
    // Calculates "byte operation W" and stores the result in W. "operation" is a mnemonic such as "sub".
    void WithW(const std::string &operation, const TByte &byte) {
        Emit(operation + (byte.isLiteral ? "lw" : "wf"), byte.text + (byte.isLiteral ? "" : ",W"));
    }
    void LoadWithCarry(const TByte &byte, bool isBorrow);
    void Copy(const TValue &from, const TValue &to);
    void Add(const TValue &target, const TValue &value, bool subtract);
    void Combine(const std::string &op, const TValue &target, const TValue &value); // "&", "|" or "^"
    void Shift(const TValue &target, const TValue &count, bool toRight);
    void MultiplyBy(const TValue &target, std::int64_t factor); // factor: 1 to 255
    void Clear(const std::string &label, int bytes);

    void JumpIfFlag(const std::string &flag, bool when, const std::string &label) {
        Emit(when ? "btfsc" : "btfss", flag);
        Goto(label);
    }
    void JumpIfEqual(const TValue &a, const TValue &b, int size, bool when, const std::string &label);
    void JumpIfLess(const TValue &a, const TValue &b, int size, bool isSigned, bool when,
                    const std::string &label);

    TMachineCode m_Code;
    TPosition m_Position; // source position of the next instructions
    std::string m_Prefix; // the labels inside the current function begin with this text
    int m_LabelCount = 0, m_Temporaries = 0, m_MostTemporaries = 0;
};

} // namespace fenncc
