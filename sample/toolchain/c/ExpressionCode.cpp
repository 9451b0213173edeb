#include "sample/toolchain/c/ExpressionCode.h"

#include <algorithm>
#include <bit>

#include "sample/toolchain/c/Operators.h"
#include "tools/common/Text.h"

namespace fenncc {

namespace {

struct TSimpleType {
    int size;
    bool isSigned;
};

// Returns the smallest type that can hold all values of the expression, because smaller types need less code.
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
    if (IsComparison(e.op) || IsLogic(e.op)) return {1, false};
    const TSimpleType left = Narrowest(*e.left), right = Narrowest(*e.right);
    if (e.op == ">>") return left;
    if (e.op == "&" && !left.isSigned && (right.isSigned || left.size < right.size)) return left;
    if (e.op == "&" && !right.isSigned) return right;
    if ((e.op == "|" || e.op == "^") && !left.isSigned && !right.isSigned)
        return left.size > right.size ? left : right;
    if ((e.op == "/" || e.op == "%") && !left.isSigned && !right.isSigned) return e.op == "/" ? left : right;
    return own;
}

bool HasCalls(TExpressionRef e) {
    if (e.kind == TKind::Call) return true;
    for (const TExpression *part : {e.left, e.right, e.third})
        if (part && HasCalls(*part)) return true;
    return false;
}

} // namespace

// ---- Expressions

// Returns the registers that contain the value of the expression; size 0 if the value must be computed.
TValue TExpressionCode::RegistersOf(TExpressionRef e) {
    if (e.kind == TKind::Convert) return RegistersOf(*e.left);
    if (!e.IsLvalue()) return {};
    const TValueLocation location = LocationOf(e);
    return location.space == TValueLocation::Direct ? location.registers : TValue();
}

// Returns true if the expression can be computed in its target step by step: no step may read the target
// after an earlier step has changed it.
bool TExpressionCode::CanComputeIn(const TValue &target, TExpressionRef e) {
    if (e.kind == TKind::Condition) return CanComputeIn(target, *e.right) && CanComputeIn(target, *e.third);
    if (e.kind == TKind::Convert) return CanComputeIn(target, *e.left);
    if (e.kind == TKind::Comma) return CanComputeIn(target, *e.right);
    if (e.kind == TKind::Binary && !IsComparison(e.op) && !IsLogic(e.op))
        return !target.Overlaps(RegistersOf(*e.right)) && CanComputeIn(target, *e.left);
    const TValue registers = RegistersOf(e);
    const bool isField = e.kind == TKind::Member && e.member->width > 0;
    return !target.Overlaps(registers) || (target.IsSame(registers) && !isField);
}

TValue TExpressionCode::ValueOf(TExpressionRef e, int size) {
    if (e.kind == TKind::Number) {
        TValue value = Literal(e.number, size);
        if (!e.variable) return value;
        if (!e.variable->address) value.label = e.variable->label;
        value.number += e.variable->address.value_or(0);
        return value;
    }
    if (e.kind == TKind::Convert && size <= e.type->Size() && e.type->kind != TType::Bit)
        return ValueOf(*e.left, size);
    if (e.IsLvalue()) {
        const TValueLocation location = LocationOf(e);
        const bool isLongEnough = location.registers.size >= size || !location.registers.isSigned;
        if (location.space == TValueLocation::Direct && location.width == 0 && isLongEnough) {
            TValue value = location.registers;
            value.size = std::min(size, value.size);
            return value;
        }
    }
    const TValue result = Temporary(size, e.type->isSigned);
    ComputeInto(e, result);
    return result;
}

void TExpressionCode::ComputeInto(TExpressionRef e, const TValue &target) {
    const TTemporaries temporaries(m_Temporaries);
    const int own = std::max(e.type->Size(), 1);
    switch (e.kind) {
    case TKind::Number:
        return Copy(ValueOf(e, target.size), target);
    case TKind::Variable:
    case TKind::Member:
    case TKind::Dereference:
        return Read(LocationOf(e), target);
    case TKind::Convert:
        if (target.size > own) break;
        ComputeInto(*e.left, target);
        if (e.type->kind == TType::Bit) Combine("&", target, Literal(1, 1));
        return;
    case TKind::Binary:
        if (target.size <= own || Narrowest(e).size < own) return BinaryInto(e, target);
        break;
    case TKind::Condition: {
        const std::string other = NewLabel(), end = NewLabel();
        JumpIf(*e.left, false, other);
        ComputeInto(*e.right, target);
        Goto(end);
        EmitLabel(other);
        ComputeInto(*e.third, target);
        return EmitLabel(end);
    }
    case TKind::Assign: {
        const TValue value = Assign(e);
        Copy(value, target);
        if (const int width = FieldWidth(e)) Combine("&", target, Literal((1 << width) - 1, target.size));
        return;
    }
    case TKind::Post: {
        const TValue before = Temporary(target.size);
        ComputeInto(*e.left, before);
        Do(*e.right);
        return Copy(before, target);
    }
    case TKind::Comma:
        Do(*e.left);
        return ComputeInto(*e.right, target);
    case TKind::Call:
        Call(e);
        return Copy({false, "op1", 0, own, e.type->isSigned}, target);
    }
    // Computes the value in its own type, then extends it to the size of the target.
    TValue value = Temporary(own, e.type->isSigned);
    ComputeInto(e, value);
    Copy(value, target);
}

void TExpressionCode::BinaryInto(TExpressionRef e, const TValue &target) {
    if (IsComparison(e.op) || IsLogic(e.op)) {
        const std::string no = NewLabel(), end = NewLabel();
        JumpIf(e, false, no);
        Copy(Literal(1, target.size), target);
        Goto(end);
        EmitLabel(no);
        Copy(Literal(0, target.size), target);
        return EmitLabel(end);
    }
    if (e.op == "*" && e.right->IsNumber() && e.right->number > 0 && e.right->number < 256) {
        ComputeInto(*e.left, target);
        return MultiplyBy(target, e.right->number);
    }
    if (e.op == "*") return CallRuntime("multiply4", e, std::min(target.size, e.type->Size()), target);
    if (e.op == "/" || e.op == "%") return DivideInto(e, target);
    if (e.op == ">>") { // the high bits are shifted into the result, so they must be computed, too
        const TSimpleType type = Narrowest(*e.left);
        const TValue count = ValueOf(*e.right, 1);
        TValue value = type.size > target.size ? Temporary(type.size) : target;
        value.isSigned = type.isSigned;
        ComputeInto(*e.left, value);
        Shift(value, count, true);
        return Copy(value, target);
    }
    const TValue right = ValueOf(*e.right, e.op == "<<" ? 1 : target.size);
    ComputeInto(*e.left, target);
    if (e.op == "+" || e.op == "-")
        Add(target, right, e.op == "-");
    else if (e.op == "<<")
        Shift(target, right, false);
    else
        Combine(e.op, target, right);
}

void TExpressionCode::DivideInto(TExpressionRef e, const TValue &target) {
    const auto divisor = static_cast<std::uint64_t>(e.right->IsNumber() ? e.right->number : 0);
    const bool isSigned = Narrowest(*e.left).isSigned;
    if (std::has_single_bit(divisor) && !isSigned) { // a power of 2: shifting or masking has the same result
        TExpression bits = e, number = *e.right;
        bits.op = e.op == "/" ? ">>" : "&";
        number.number = e.op == "/" ? std::countr_zero(divisor) : static_cast<std::int64_t>(divisor) - 1;
        bits.right = &number;
        return BinaryInto(bits, target);
    }
    const std::string routine = e.op == "/" ? "divide4" : "remainder4";
    const bool areSigned = e.type->isSigned && (isSigned || Narrowest(*e.right).isSigned);
    CallRuntime(areSigned ? routine + "s" : routine, e, 4, target);
}

// Calls a routine of the runtime library. These routines take their operands in op1 to op4 and arg1 to arg4,
// and return the result in op1 to op4.
void TExpressionCode::CallRuntime(const std::string &routine, TExpressionRef e, int size,
                                  const TValue &target) {
    const int own = e.type->Size();
    TValue left = ValueOf(*e.left, std::min(size, own)), right = ValueOf(*e.right, std::min(size, own));
    for (TValue *value : {&left, &right})
        if (value->size == own) value->isSigned = e.type->isSigned;
    Copy(left, Named("op1", size));
    Copy(right, Named("arg1", size));
    Emit("call", routine);
    Copy({false, "op1", 0, std::min(own, 4), e.type->isSigned}, target);
}

void TExpressionCode::Call(TExpressionRef e) {
    const TFunction &function = *e.function;
    // An argument may contain a call of the same function, which would overwrite its parameters. So if there
    // are calls, the parameters are set after all arguments have been computed.
    const bool hasCalls = std::any_of(e.arguments.begin(), e.arguments.end(),
                                      [](auto *argument) { return HasCalls(*argument); });
    std::vector<TValue> values;
    for (std::size_t i = 0; i < e.arguments.size(); ++i) {
        const TVariable &parameter = *function.parameters[i];
        if (hasCalls)
            values.push_back(ValueOf(*e.arguments[i], parameter.type->Size()));
        else
            ComputeInto(*e.arguments[i], LocationOf(parameter).registers);
    }
    for (std::size_t i = 0; i < values.size(); ++i)
        Copy(values[i], LocationOf(*function.parameters[i]).registers);
    Emit("call", function.label);
}

// Returns the value of the target after the assignment. For a bit field, only the lowest bits are valid.
TValue TExpressionCode::Assign(TExpressionRef e) {
    const TValueLocation location = LocationOf(*e.left);
    if (location.space == TValueLocation::Direct && location.width == 0) {
        // A register of the chip, which has no label, must not contain intermediate results. So a value is
        // only computed directly in the register if this takes a single step: "x = x op y".
        const TExpression *value = e.right;
        while (value->kind == TKind::Convert)
            value = value->left;
        const bool isOneStep = value->kind == TKind::Binary && Contains("+-&|^", value->op) &&
                               location.registers.size == 1 &&
                               location.registers.IsSame(RegistersOf(*value->left));
        if (CanComputeIn(location.registers, *e.right) && (!location.registers.label.empty() || isOneStep)) {
            ComputeInto(*e.right, location.registers);
            return location.registers;
        }
    }
    TValue value = ValueOf(*e.right, location.registers.size);
    Write(location, value);
    if (value.size == location.registers.size) value.isSigned = location.registers.isSigned;
    return value;
}

void TExpressionCode::Do(TExpressionRef e) {
    if (e.kind == TKind::Assign) {
        Assign(e);
    } else if (e.kind == TKind::Call) {
        Call(e);
    } else if (e.kind == TKind::Convert) {
        Do(*e.left);
    } else if (e.kind == TKind::Post || e.kind == TKind::Comma) {
        if (e.kind == TKind::Comma) Do(*e.left);
        Do(*e.right);
    } else if (e.type->Size() > 0) { // reads the value, because reading a register can have side effects
        ValueOf(e, e.type->Size());
    }
}

// ---- Conditions

void TExpressionCode::JumpIf(TExpressionRef e, bool when, const std::string &label) {
    const TTemporaries temporaries(m_Temporaries);
    if (e.IsNumber()) {
        if ((e.number != 0) == when) Goto(label);
    } else if (IsLogic(e.op)) {
        const bool isDecided = e.op == "||"; // if the first operand has this value, it decides the result
        const std::string end = NewLabel();
        JumpIf(*e.left, isDecided, isDecided == when ? label : end);
        JumpIf(*e.right, when, label);
        EmitLabel(end);
    } else if (IsComparison(e.op)) {
        Compare(e, when, label);
    } else if (e.kind == TKind::Convert && e.left->type->Size() <= e.type->Size() &&
               e.type->kind != TType::Bit) {
        JumpIf(*e.left, when, label);
    } else {
        const bool hasLocation = e.kind == TKind::Variable || e.kind == TKind::Member;
        const TValueLocation location = hasLocation ? LocationOf(e) : TValueLocation();
        if (location.width == 1 && location.space == TValueLocation::Direct)
            return JumpIfFlag(location.registers.Text() + Format(",%d", location.bit), when, label);
        const int size = Narrowest(e).size;
        JumpIfEqual(ValueOf(e, size), Literal(0, size), size, !when, label);
    }
}

void TExpressionCode::Compare(TExpressionRef e, bool when, const std::string &label) {
    const TExpression *left = e.left, *right = e.right;
    if (right->IsNumber() && right->number == 0 && (e.op == "==" || e.op == "!="))
        return JumpIf(*left, when == (e.op == "!="), label);
    // Compares small operands in a small type if the result is the same.
    TSimpleType type = Narrowest(*left);
    const TSimpleType other = Narrowest(*right);
    const bool fits =
        right->IsNumber() && type.isSigned && !other.isSigned && right->number >> (8 * type.size - 1) == 0;
    if (type.isSigned == other.isSigned)
        type.size = std::max(type.size, other.size);
    else if (!fits)
        type = {left->type->Size(), left->type->isSigned};

    const TValue a = ValueOf(*left, type.size), b = ValueOf(*right, type.size);
    if (e.op == "==" || e.op == "!=") return JumpIfEqual(a, b, type.size, when == (e.op == "=="), label);
    if (type.isSigned && right->IsNumber() && right->number == 0 && (e.op == "<" || e.op == ">=") &&
        !a.isLiteral)
        return JumpIfFlag(a.Text(type.size - 1) + ",7", when == (e.op == "<"), label);

    const bool isSwapped = e.op == ">" || e.op == "<="; // "a > b" is compiled as "b < a"
    const bool isLess = e.op == "<" || e.op == ">";
    JumpIfLess(isSwapped ? b : a, isSwapped ? a : b, type.size, type.isSigned, when == isLess, label);
}

} // namespace fenncc
