#pragma once

#include "sample/toolchain/c/Operators.h"
#include "sample/toolchain/c/Program.h"

namespace fenncc {

using TOperand = const TExpression *;

// Creates types and expressions by the rules of C: operands are converted to a common type, pointer + 1 is
// the next element, and constant expressions are calculated. Throws a TCompileError for invalid operations.
class TExpressions {
public:
    TExpressions(TMessages &messages, TProgram &program) : m_Messages(messages), m_Program(program) {}

    const TType *Make(const TType &type) {
        for (const TType &known : m_Program.types)
            if (known == type) return &known;
        return &m_Program.types.emplace_back(type);
    }
    const TType *Integer(int bytes, bool isSigned) { return Make({TType::Integer, bytes, isSigned}); }
    const TType *Int() { return Integer(2, true); }
    const TType *TypeOf(std::int64_t number) { // the type of a decimal constant
        return Integer(static_cast<std::int16_t>(number) == number ? 2 : 4, number <= 0x7FFFFFFF);
    }
    const TType *PointerTo(const TType *type) {
        TType pointer{TType::Pointer, type->IsInRom() ? 2 : 1};
        pointer.of = type;
        return Make(pointer);
    }
    const TType *ArrayOf(const TType *type, int count) {
        TType array{TType::Array};
        array.of = type;
        array.count = count;
        return Make(array);
    }
    const TType *WithConst(const TType *type, bool isConst) {
        if (!isConst) return type;
        if (type->kind == TType::Array) return ArrayOf(WithConst(type->of, true), type->count);
        TType result = *type;
        result.isConst = true;
        return Make(result);
    }
    const TType *WithoutConst(const TType *type) {
        if (type->kind == TType::Array) return ArrayOf(WithoutConst(type->of), type->count);
        TType result = *type;
        result.isConst = false;
        return Make(result);
    }

    TExpression *New(TKind kind, const TType *type, TPosition position) {
        TExpression &expression = m_Program.expressions.emplace_back();
        expression.kind = kind;
        expression.type = type;
        expression.position = position;
        return &expression;
    }
    TOperand NumberOf(std::int64_t number, const TType *type, TPosition position) {
        TExpression *result = New(TKind::Number, type, position);
        const int bits = type->kind == TType::Bit ? 1 : type->Size() * 8;
        const auto wrapped = static_cast<std::uint64_t>(number) & ((std::uint64_t(1) << bits) - 1);
        const bool isNegative = type->isSigned && wrapped >> (bits - 1);
        result->number = static_cast<std::int64_t>(wrapped) - (isNegative ? std::int64_t(1) << bits : 0);
        return result;
    }
    TOperand NewWithOperands(TKind kind, const TType *type, TOperand left, TOperand right,
                             const std::string &op = "") {
        TExpression *result = New(kind, type, left->position);
        result->op = op;
        result->left = left;
        result->right = right;
        return result;
    }

    TOperand Value(TOperand expression); // converts an array to a pointer to its first element
    TOperand Convert(TOperand value, const TType *type);
    TOperand ConvertForAssignment(TOperand value, const TType *type, int fieldWidth = 0);
    TOperand Calculation(const std::string &op, TOperand left, TOperand right);
    TOperand AddressOf(TOperand expression);
    TOperand Dereference(TOperand pointer);
    TOperand MemberOf(TOperand structure, const std::string &name);
    TOperand Assign(TOperand target, TOperand value);

protected:
    [[noreturn]] static void Fail(TOperand at, const std::string &text) {
        throw TCompileError(at->position, text);
    }
    static void CheckTarget(TOperand target); // throws an error if nothing can be assigned to the expression
    // Throws an error if the type is a structure without a definition, for example because its
    // name is misspelt.
    static void CheckMembers(const TType *type, TPosition position) {
        if (!type || type->kind != TType::Structure || type->structure->isComplete) return;
        const std::string &name = type->structure->name;
        throw TCompileError(
            position, (type->structure->isUnion ? "\"union " : "\"struct ") + name + "\" is not defined",
            name);
    }

    TMessages &m_Messages;
    TProgram &m_Program;

private:
    static void CheckMemory(TOperand value, const TType *type);
    static void CheckReach(TOperand value, const TType *type);
    TOperand Binary(const std::string &op, const TType *type, TOperand left, TOperand right);
    TOperand PointerCalculation(const std::string &op, TOperand left, TOperand right);
};

} // namespace fenncc
