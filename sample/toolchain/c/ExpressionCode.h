#pragma once

#include "sample/toolchain/c/ByteCode.h"

namespace fenncc {

using TExpressionRef = const TExpression &;

// The memory location of a value.
struct TValueLocation {
    enum TSpace { Direct, Pointed, RPlane, Rom };
    TSpace space = Direct;
    TValue registers;                     // set if the address is known
    const TExpression *pointer = nullptr; // otherwise, this expression computes the address
    std::int64_t offset = 0;              // added to the pointer
    int bit = 0, width = 0; // position and size of a bit or bit field; the width is 0 for whole bytes

    // Returns true if a pointer only reaches this location while bit 7 of STATUS is set.
    bool IsInUpperBanks() const { return !pointer && registers.label.empty() && registers.number >= 0x100; }
};

// Generates the instructions that compute the expressions of a program.
class TExpressionCode : protected TByteCode {
protected:
    // ---- Locations
    TValueLocation LocationOf(TExpressionRef e);
    static TValueLocation LocationOf(const TVariable &variable);
    // Returns the location with the size and signedness of the type.
    static TValueLocation OfType(TValueLocation location, const TType &type);
    // Some locations are accessed through a pointer register. Point() sets this register to the first byte of
    // the location, and NextByte() moves it to the next byte.
    void Point(const TValueLocation &location);
    void NextByte(const TValueLocation &location);
    void LoadByte(const TValueLocation &location, int index);
    void StoreByte(const TValueLocation &location, int index);
    void Read(const TValueLocation &location, const TValue &target);
    void Write(const TValueLocation &location, const TValue &value);
    void WriteBits(const TValueLocation &location, const TValue &value);

    // ---- Expressions
    TValue RegistersOf(TExpressionRef e);
    bool CanComputeIn(const TValue &target, TExpressionRef e);
    // Returns the value with "size" bytes. If instructions can access the value where it is, it is not
    // copied; otherwise it is computed in a temporary location.
    TValue ValueOf(TExpressionRef e, int size);
    void ComputeInto(TExpressionRef e, const TValue &target); // extends the value to the size of the target
    void BinaryInto(TExpressionRef e, const TValue &target);
    void DivideInto(TExpressionRef e, const TValue &target);
    void CallRuntime(const std::string &routine, TExpressionRef e, int size, const TValue &target);
    TValue Assign(TExpressionRef e);
    void Call(TExpressionRef e);
    void Do(TExpressionRef e); // evaluates the expression only for its side effects

    // ---- Conditions: jump to the label if the result is "when"
    void JumpIf(TExpressionRef e, bool when, const std::string &label);
    void Compare(TExpressionRef e, bool when, const std::string &label);
};

} // namespace fenncc
