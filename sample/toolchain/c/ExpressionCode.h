#pragma once

#include "sample/toolchain/c/ByteCode.h"

namespace fenncc {

using TExpressionRef = const TExpression &;

// Where a value is kept.
struct TValueLocation {
    enum TSpace { Direct, Pointed, RPlane, Rom };
    TSpace space = Direct;
    TValue registers;                     // when the address is known
    const TExpression *pointer = nullptr; // otherwise the address is computed whenever it is needed
    std::int64_t offset = 0;              // added to the pointer
    int bit = 0, width = 0;               // of a bit or bit field

    // Registers there answer only while STATUS says so.
    bool IsInUpperBanks() const { return !pointer && registers.label.empty() && registers.number >= 0x100; }
};

// Instructions that compute the expressions of a program.
class TExpressionCode : protected TByteCode {
protected:
    // ---- Places
    TValueLocation LocationOf(TExpressionRef e);
    static TValueLocation LocationOf(const TVariable &variable);
    static TValueLocation OfType(TValueLocation place, const TType &type);
    void Point(const TValueLocation &place);
    void NextByte(const TValueLocation &place);
    void LoadByte(const TValueLocation &place, int index);
    void StoreByte(const TValueLocation &place, int index);
    void Read(const TValueLocation &place, const TValue &target);
    void Write(const TValueLocation &place, const TValue &value);
    void WriteBits(const TValueLocation &place, const TValue &value);

    // ---- Expressions
    TValue RegistersOf(TExpressionRef e);
    bool CanGrowIn(const TValue &target, TExpressionRef e);
    // The value with that many bytes. It stands where it is when instructions can reach it there, else in a
    // temporary place.
    TValue ValueOf(TExpressionRef e, int size);
    void Into(TExpressionRef e, const TValue &target); // also makes it as long as the target
    void BinaryInto(TExpressionRef e, const TValue &target);
    void DivideInto(TExpressionRef e, const TValue &target);
    void CallRuntime(const std::string &routine, TExpressionRef e, int size, const TValue &target);
    TValue Assign(TExpressionRef e);
    void Call(TExpressionRef e);
    void Do(TExpressionRef e); // without a use for the value

    // ---- Conditions
    void JumpIf(TExpressionRef e, bool when, const std::string &label);
    void Compare(TExpressionRef e, bool when, const std::string &label);
};

} // namespace fenncc
