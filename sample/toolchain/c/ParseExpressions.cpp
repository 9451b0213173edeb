// Part of TParser: expressions.
#include "sample/toolchain/c/Parser.h"

#include "tools/common/Text.h"

namespace fenncc {

TOperand TParser::Expression() {
    TOperand result = Assignment();
    while (Take(",")) {
        const TOperand right = Assignment();
        result = NewWithOperands(TKind::Comma, right->type, result, right);
    }
    return result;
}

TOperand TParser::Assignment() {
    const TOperand target = Conditional();
    const TToken mark = Here();
    if (mark.kind != TToken::Mark || mark.text.back() != '=' || mark.Precedence() > 0) return target;
    ++m_At;
    const TOperand value = Value(Assignment());
    if (mark.text == "=") return Assign(target, value);
    return AssignWithOperator(target, mark.text.substr(0, mark.text.size() - 1), value, false);
}

TOperand TParser::Conditional() {
    const TOperand condition = Operation(1);
    if (!Take("?")) return condition;
    TOperand yes = Value(Expression());
    Expect(":");
    TOperand no = Value(Conditional());
    if (yes->type->IsNumber() && no->type->IsNumber()) {
        const TOperand sum = Calculation("+", yes, no); // only used to find the common type
        yes = Convert(yes, sum->type);
        no = Convert(no, sum->type);
    } else {
        const TType *type = yes->type->kind == TType::Pointer ? yes->type : no->type;
        yes = ConvertForAssignment(yes, type);
        no = ConvertForAssignment(no, type);
    }
    if (condition->IsNumber()) return condition->number ? yes : no;
    TExpression *result = New(TKind::Condition, yes->type, condition->position);
    result->left = Value(condition);
    result->right = yes;
    result->third = no;
    return result;
}

TOperand TParser::Operation(int level) {
    TOperand result = Unary();
    for (int found; (found = Here().Precedence()) >= level;) {
        const std::string op = m_Tokens[m_At++].text;
        result = Calculation(op, result, Operation(found + 1));
    }
    return result;
}

TOperand TParser::Unary() {
    CheckFraction();
    const TToken token = Here();
    if (++m_Context.nesting > DeepestNesting) Fail("nesting is too deep");
    auto result = [&]() -> TOperand {
        if (token.kind != TToken::Mark && !token.Is("sizeof")) return Postfix();
        if (token.Is("(") && IsType(m_Tokens[m_At + 1])) {
            ++m_At;
            const TType *type = TypeName();
            Expect(")");
            return Convert(Value(Unary()), WithoutConst(type));
        }
        if (token.Is("(")) return Postfix();
        ++m_At;
        if (token.Is("sizeof")) {
            const bool isType = At("(") && IsType(m_Tokens[m_At + 1]);
            if (isType) ++m_At;
            const TType *type = isType ? TypeName() : Unary()->type;
            if (isType) Expect(")");
            return NumberOf(type->Size(), Integer(2, false), token.position);
        }
        if (token.Is("++") || token.Is("--"))
            return AssignWithOperator(Unary(), token.text.substr(1), NumberOf(1, Int(), token.position),
                                      false);
        if (token.Is("&")) return AddressOf(Unary());
        if (token.Is("*")) return Dereference(Value(Unary()));
        if (token.Is("+")) return Value(Unary());
        const TOperand zero = NumberOf(0, Int(), token.position);
        if (token.Is("-")) return Calculation("-", zero, Unary());
        if (token.Is("!")) return Calculation("==", Unary(), zero);
        if (token.Is("~")) return Calculation("^", Unary(), NumberOf(-1, Int(), token.position));
        --m_At;
        Fail("expected expression before " + token.Quoted());
    }();
    --m_Context.nesting;
    return result;
}

TOperand TParser::Postfix() {
    TOperand result = Primary();
    for (;;) {
        const TToken token = Here();
        if (token.Is("[")) {
            ++m_At;
            result = Dereference(Calculation("+", result, Expression()));
            Expect("]");
        } else if (token.Is(".") || token.Is("->")) {
            ++m_At;
            result = MemberOf(token.Is(".") ? result : Dereference(Value(result)), Name());
        } else if (token.Is("++") || token.Is("--")) {
            ++m_At;
            result =
                AssignWithOperator(result, token.text.substr(1), NumberOf(1, Int(), token.position), true);
        } else {
            return result;
        }
    }
}

TOperand TParser::Primary() {
    const TToken token = Here();
    if (Take("(")) {
        const TOperand result = Expression();
        Expect(")");
        return result;
    }
    if (token.kind == TToken::Number) {
        ++m_At;
        CheckFraction();
        const bool hasU = Contains(token.suffix, "u"), mayBeUnsigned = hasU || token.text.starts_with('0');
        const bool isLong = Contains(token.suffix, "l") || token.number > (mayBeUnsigned ? 0xFFFF : 0x7FFF);
        const bool isUnsigned = hasU || token.number > (isLong ? 0x7FFFFFFF : 0x7FFF);
        return NumberOf(token.number, Integer(isLong ? 4 : 2, !isUnsigned), token.position);
    }
    if (token.kind == TToken::Text) return TextConstant();
    if (token.kind != TToken::Name) Fail("expected expression before " + token.Quoted());
    ++m_At;
    const TSymbol *symbol = Find(token.text);
    if (symbol && symbol->function && At("(")) return Call(*symbol->function, token.position);
    if (symbol && symbol->constant)
        return NumberOf(*symbol->constant, TypeOf(*symbol->constant), token.position);
    if (!symbol || !symbol->variable) throw UnknownNameError(token);
    TExpression *result = New(TKind::Variable, symbol->variable->type, token.position);
    result->variable = symbol->variable;
    result->variable->isUsed = true;
    return result;
}

std::string TParser::Text() {
    std::string text;
    for (; Here().kind == TToken::Text; ++m_At)
        text += Here().text;
    return text;
}

// Adds a string literal to the program as a constant without a name.
TOperand TParser::TextConstant() {
    TExpression *result = New(TKind::Variable, nullptr, Here().position);
    TVariable &variable = m_Program.variables.emplace_back();
    variable.label = Format("text?%d", ++m_Texts);
    variable.type = ArrayOf(WithConst(Integer(1, true), true), 0);
    variable.memory = TVariable::Rom;
    variable.isDefined = true;
    variable.type = ArrayOf(variable.type->of, InitialText(variable, {0, variable.type}));
    result->variable = &variable;
    result->type = variable.type;
    return result;
}

TOperand TParser::Call(TFunction &function, TPosition position) {
    if (!m_Context.function) throw TCompileError(position, "function call outside of a function");
    TExpression *call = New(TKind::Call, function.result, position);
    call->function = &function;
    Expect("(");
    while (!At(")")) {
        const std::size_t index = call->arguments.size();
        const TOperand argument = Value(Assignment());
        if (index < function.parameters.size())
            call->arguments.push_back(ConvertForAssignment(argument, function.parameters[index]->type));
        else
            call->arguments.push_back(argument);
        if (!At(")")) Expect(CommaOr(")"));
    }
    Expect(")");
    if (call->arguments.size() != function.parameters.size())
        throw TCompileError(position, Format("wrong number of arguments for \"%s\"; expected %zu",
                                             function.name.c_str(), function.parameters.size()));
    m_Context.function->calls.push_back(&function);
    return call;
}

static bool HasEffects(TOperand e) {
    return e && (e->kind == TKind::Assign || e->kind == TKind::Post || e->kind == TKind::Call ||
                 HasEffects(e->left) || HasEffects(e->right) || HasEffects(e->third));
}

// Creates "target op= value", "++target" or "target++". If the target has side effects, as in "*next() += 1",
// its address is stored in a temporary variable, so that the side effects occur only once.
TOperand TParser::AssignWithOperator(TOperand target, const std::string &op, TOperand value,
                                     bool returnsOldValue) {
    CheckTarget(target);
    TOperand storeAddress = nullptr;
    if (HasEffects(target)) {
        if (!m_Context.function) Fail(target, "assignment outside of a function");
        const bool isField = target->kind == TKind::Member && target->member->width > 0;
        const TOperand address = AddressOf(isField ? target->left : target);
        TExpression *pointer = New(TKind::Variable, address->type, target->position);
        pointer->variable = &NewLocal("", address->type, target->position);
        storeAddress = Assign(pointer, address);
        target = isField ? MemberOf(Dereference(pointer), target->member->name) : Dereference(pointer);
    }
    TOperand result = Assign(target, Convert(Calculation(op, target, value), WithoutConst(target->type)));
    if (returnsOldValue) result = NewWithOperands(TKind::Post, target->type, target, result);
    return storeAddress ? NewWithOperands(TKind::Comma, target->type, storeAddress, result) : result;
}

} // namespace fenncc
