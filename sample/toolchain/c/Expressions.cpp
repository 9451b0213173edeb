#include "sample/toolchain/c/Expressions.h"

#include <utility>

#include "tools/common/Text.h"

namespace fenncc {

TOperand TExpressions::Value(TOperand expression) {
    if (expression->type->kind != TType::Array) return expression;
    TExpression pointer = *AddressOf(expression);
    pointer.type = PointerTo(expression->type->of);
    return &m_Program.expressions.emplace_back(pointer);
}

TOperand TExpressions::Convert(TOperand value, const TType *type) {
    // A cast of a bit field to its own type must be kept: without it, calculations treat the field as int.
    if (value->type == type && FieldWidth(*value) == 0) return value;
    const bool isPossible = type->kind == TType::Void || (type->bytes > 0 && value->type->bytes > 0);
    if (!isPossible) Fail(value, "invalid conversion");
    if (type->kind == TType::Pointer) {
        CheckMemory(value, type);
        if (value->IsNumber()) CheckReach(value, type);
    }
    if (value->IsNumber() && type->kind != TType::Void) return NumberOf(value->number, type, value->position);
    if (value->kind != TKind::Number || value->type->bytes < type->bytes)
        return NewWithOperands(TKind::Convert, type, value, nullptr);
    TExpression address = *value;
    address.type = type;
    return &m_Program.expressions.emplace_back(address);
}

// Reports conversions between pointers to the RAM and pointers to the ROM.
void TExpressions::CheckMemory(TOperand value, const TType *type) {
    const TType *from = value->type;
    const bool isNull = value->IsNumber() && value->number == 0;
    if (from->kind == TType::Pointer && !isNull && type->of->IsInRom() != from->of->IsInRom())
        Fail(value, from->of->IsInRom() ? "pointer to ROM must be declared with \"const\""
                                        : "pointer to RAM must be declared without \"const\"");
}

// Reports addresses above 0xFF in pointers to the RAM, which have only one byte. Registers at such addresses
// can only be accessed by name.
void TExpressions::CheckReach(TOperand value, const TType *type) {
    std::int64_t last = value->IsNumber() ? value->number : 0;
    const TVariable *variable = value->kind == TKind::Number ? value->variable : nullptr;
    if (variable && variable->address) last = *variable->address + variable->type->Size() - 1;
    if (type->bytes == 1 && last > 0xFF)
        Fail(value, Format("address 0x%llX is out of range for a pointer (maximum 0xFF)",
                           static_cast<long long>(last)));
}

// Converts a value to the type of a variable, parameter or result, and checks it like an assignment.
// "fieldWidth" is the number of bits of a bit field, or 0.
TOperand TExpressions::ConvertForAssignment(TOperand value, const TType *type, int fieldWidth) {
    const TType *from = value->type;
    if (type->kind == TType::Structure || from->kind == TType::Structure) {
        if (WithoutConst(type) != WithoutConst(from)) Fail(value, "incompatible types");
        return value;
    }
    if (from->kind == TType::Void || type->kind == TType::Void) Fail(value, "expression has no value");
    const bool isNull = value->IsNumber() && value->number == 0;
    if ((type->kind == TType::Pointer) != (from->kind == TType::Pointer) && !isNull) {
        const bool isToPointer = type->kind == TType::Pointer;
        // TParser::TextConstant() creates the labels of string literals.
        const bool isString = value->variable && value->variable->label.starts_with("text?");
        if (isString) Fail(value, "type mismatch: 'a' is a number, \"a\" is a string");
        if (isToPointer && type->of == WithConst(Integer(1, true), true))
            Fail(value, "expected string instead of number");
        Fail(value, isToPointer ? "conversion from number to pointer needs a cast"
                                : "conversion from pointer to number needs a cast");
    }
    if (type->kind == TType::Pointer) CheckReach(value, type);
    if (value->IsNumber() && type->kind == TType::Integer) {
        const std::int64_t limit = std::int64_t(1) << (fieldWidth > 0 ? fieldWidth : type->bytes * 8);
        if (value->number < -limit / 2 || value->number >= limit) {
            const std::int64_t stored = fieldWidth > 0
                                            ? value->number & (limit - 1)
                                            : NumberOf(value->number, type, value->position)->number;
            m_Messages.Warn(value->position,
                            Format("conversion changes the value from %lld to %lld",
                                   static_cast<long long>(value->number), static_cast<long long>(stored)));
        }
    }
    return Convert(value, WithoutConst(type));
}

TOperand TExpressions::Calculation(const std::string &op, TOperand left, TOperand right) {
    left = Value(left);
    right = Value(right);
    const bool isLeft = left->type->kind == TType::Pointer, isRight = right->type->kind == TType::Pointer;
    if ((!isLeft && !left->type->IsNumber()) || (!isRight && !right->type->IsNumber()))
        Fail(left, "invalid operands for \"" + op + "\"");
    if (IsLogic(op)) return Binary(op, Int(), left, right);
    const bool arePointers = isLeft && isRight && IsComparison(op);
    if ((isLeft || isRight) && !arePointers) return PointerCalculation(op, left, right);

    // Operands that are smaller than int are converted to int. Then both operands are converted to the larger
    // type, or to the unsigned type if both have the same size.
    const auto typeOf = [this](TOperand e) {
        const int width = FieldWidth(*e);
        const bool isSmall = e->type->bytes < 2 || (width > 0 && width < 16);
        return isSmall && e->type->kind != TType::Pointer ? Int() : e->type;
    };
    const TType *a = typeOf(left), *b = typeOf(right);
    const TType *common =
        IsShift(op) || a->bytes > b->bytes || (a->bytes == b->bytes && !a->isSigned) ? a : b;
    return Binary(op, IsComparison(op) ? Int() : common, Convert(left, common),
                  IsShift(op) ? right : Convert(right, common));
}

TOperand TExpressions::Binary(const std::string &op, const TType *type, TOperand left, TOperand right) {
    std::int64_t result = 0;
    const bool mayChange = op == "==" || op == "!=" || (op.size() == 1 && Contains("+*&|^", op));
    if (left->IsNumber() && mayChange) std::swap(left, right);
    if (!left->IsNumber() || !right->IsNumber()) return NewWithOperands(TKind::Binary, type, left, right, op);
    if (!Calculate(op, left->number, right->number, result)) Fail(right, "division by 0");
    return NumberOf(result, type, left->position);
}

// Calculates pointer + number, pointer - number or pointer - pointer, or compares a pointer with 0.
TOperand TExpressions::PointerCalculation(const std::string &op, TOperand left, TOperand right) {
    if (right->type->kind == TType::Pointer && left->type->kind != TType::Pointer && op != "-")
        std::swap(left, right);
    const TType *pointer = left->type;
    if (op == "==" || op == "!=") return Binary(op, Int(), left, ConvertForAssignment(right, pointer));
    const int size = pointer->of ? pointer->of->Size() : 0;
    if (pointer->kind != TType::Pointer || (op != "+" && op != "-") || size == 0) {
        CheckMembers(pointer->of, left->position);
        Fail(left, "invalid operands for \"" + op + "\"");
    }
    if (right->type->kind == TType::Pointer) {
        const TType *number = Integer(pointer->bytes, true);
        const TOperand distance = Binary("-", number, Convert(left, number), Convert(right, number));
        return Calculation("/", distance, NumberOf(size, Int(), left->position));
    }
    const TOperand offset = Calculation("*", right, NumberOf(size, Int(), left->position));
    if (left->kind == TKind::Number && offset->IsNumber()) {
        TExpression sum = *left;
        sum.number += op == "+" ? offset->number : -offset->number;
        return &m_Program.expressions.emplace_back(sum);
    }
    CheckReach(left, pointer);
    return NewWithOperands(TKind::Binary, pointer, left, offset, op);
}

TOperand TExpressions::AddressOf(TOperand expression) {
    if (expression->kind == TKind::Dereference) return expression->left;
    TExpression result;
    if (expression->kind == TKind::Variable) {
        const TVariable &variable = *expression->variable;
        if (variable.memory == TVariable::RPlane || variable.type->kind == TType::Bit)
            Fail(expression, "cannot take the address of \"" + variable.name + "\"");
        result.variable = expression->variable;
    } else if (expression->kind == TKind::Member && expression->member->width == 0) {
        const TOperand start = AddressOf(expression->left);
        const TOperand offset = NumberOf(expression->member->offset, Int(), expression->position);
        if (start->kind == TKind::Number) {
            result = *start;
            result.number += expression->member->offset;
        } else {
            result = *NewWithOperands(TKind::Binary, start->type, start, offset, "+");
        }
    } else {
        Fail(expression, "cannot take the address of this expression");
    }
    result.type = PointerTo(expression->type);
    result.position = expression->position;
    return &m_Program.expressions.emplace_back(result);
}

TOperand TExpressions::Dereference(TOperand pointer) {
    if (pointer->type->kind != TType::Pointer) Fail(pointer, "expression is not a pointer");
    if (pointer->type->of->kind == TType::Void) Fail(pointer, "cannot dereference a pointer to void");
    TExpression *result = New(TKind::Dereference, pointer->type->of, pointer->position);
    result->left = pointer;
    return result;
}

TOperand TExpressions::MemberOf(TOperand structure, const std::string &name) {
    if (structure->type->kind != TType::Structure) Fail(structure, "expression is not a structure");
    if (!structure->IsLvalue()) Fail(structure, "cannot access members of this expression");
    for (const TMember &member : structure->type->structure->members) {
        if (member.name != name) continue;
        TExpression *result =
            New(TKind::Member, WithConst(member.type, structure->type->isConst), structure->position);
        result->left = structure;
        result->member = &member;
        return result;
    }
    CheckMembers(structure->type, structure->position);
    throw TCompileError(structure->position, "structure has no member \"" + name + "\"", name);
}

void TExpressions::CheckTarget(TOperand target) {
    if (target->type->kind == TType::Array) Fail(target, "cannot assign to an array");
    if (!target->IsLvalue()) Fail(target, "cannot assign to this expression");
    bool isReadOnly = target->kind == TKind::Variable && target->variable->isReadOnly;
    for (TOperand part = target; part->kind == TKind::Member; part = part->left)
        isReadOnly |= part->member->isReadOnly;
    if (target->type->isConst || isReadOnly) Fail(target, "cannot assign to a constant");
}

TOperand TExpressions::Assign(TOperand target, TOperand value) {
    CheckTarget(target);
    return NewWithOperands(TKind::Assign, target->type, target,
                           ConvertForAssignment(value, target->type, FieldWidth(*target)));
}

} // namespace fenncc
