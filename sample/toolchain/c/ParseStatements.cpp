// Part of TParser: statements.
#include "sample/toolchain/c/Parser.h"

#include <algorithm>
#include <utility>

#include "tools/common/Text.h"

namespace fenncc {

namespace {

// Finds the end of a statement or declaration that contains an error, by counting its open braces and
// parentheses. Some of them may be missing.
struct TOpen {
    int braces = 0, parentheses = 0;
    bool isValue = false; // after the "=" of an initial value

    void Pass(const TToken &token, const TToken &next) {
        // If "(" is missing after "for", it is counted anyway, so that the first two ";" do not
        // end the statement.
        const bool opens = token.Is("(") || (token.Is("for") && !next.Is("("));
        braces = std::max(0, braces + token.Is("{") - token.Is("}"));
        parentheses = std::max(0, parentheses + opens - token.Is(")"));
        isValue |= token.Is("=") && braces + parentheses == 0;
    }
    // Returns true if the statement ends with this token. A "}" only ends the statement if nothing follows on
    // the same line. The braces of an initial value contain no ";", so the first ";" ends the declaration
    // even if a "}" is missing.
    bool EndsWith(const TToken &token, const TToken &next) const {
        if (token.Is(";")) return isValue || (braces == 0 && (parentheses == 0 || next.isFirst));
        return token.Is("}") && braces == 0 && next.isFirst;
    }
};

} // namespace

// Skips the statement or declaration that begins at "start" and contains an error. Reads it again from its
// start, because all its braces and parentheses have to be counted.
void TParser::SkipStatement(std::size_t start) {
    const bool isInBlock = m_Scopes.size() > 1;
    const std::size_t error = m_At;
    TOpen open;
    for (m_At = start; !AtEnd(); ++m_At) {
        if (isInBlock && open.braces == 0 && At("}") && m_At >= error) return; // end of the enclosing block
        if (Here().kind == TToken::Name) m_Skipped.insert(Here().text);
        const TToken &next = m_Tokens[m_At + 1];
        open.Pass(Here(), next);
        if (!open.EndsWith(Here(), next)) continue;
        open = {};
        const bool goesOn = isInBlock ? next.Is("else") : BelongsInFunction(next);
        if (m_At >= error && !goesOn) {
            ++m_At;
            return;
        }
    }
}

TStatement *TParser::Block(bool isSwitch) {
    TStatement *block = NewStatement(TStatement::Block);
    Expect("{");
    m_Scopes.emplace_back();
    const std::size_t depth = m_Scopes.size();
    const bool isBranch = std::exchange(m_Context.isBranch, false);
    while (!At("}") && !AtEnd() && !(isBranch && At("else")))
        RunGuarded([&] {
            if (isSwitch && (At("case") || At("default"))) {
                TStatement *entry = NewStatement(TStatement::Case);
                entry->isDefault = At("default");
                ++m_At;
                if (!entry->isDefault) {
                    const TPosition position = Here().position;
                    entry->value = NumberOf(ConstantNumber(), Integer(4, true), position);
                }
                Expect(":");
                block->body.push_back(entry);
            } else if (IsType(Here())) {
                LocalDeclaration(block);
            } else {
                block->body.push_back(Statement());
            }
        });
    m_Scopes.resize(depth - 1);
    if (At("else"))
        m_Messages.Error({m_Tokens[m_At - 1].position, "expected \"}\" before \"else\""});
    else
        Expect("}");
    return block;
}

void TParser::LocalDeclaration(TStatement *block) {
    const std::size_t start = m_At;
    const TSpecifiers specifiers = Specifiers();
    if (!At(";") && !AtTypeWord()) do {
            TDeclarator declarator = Declarator(specifiers.type);
            if (declarator.isFunction && At("{")) throw TNextFunction{start, declarator.name};
            if (declarator.isFunction)
                DeclareFunction(specifiers, declarator);
            else
                Declare(specifiers, declarator, block);
        } while (Take(","));
    Expect(";");
}

TStatement *TParser::Statement() {
    if (++m_Context.nesting > DeepestNesting) Fail("nesting is too deep");
    TStatement *statement = At("{") ? Block(false) : At("for") ? ForLoop() : Control();
    --m_Context.nesting;
    return statement;
}

TStatement *TParser::Control() {
    auto condition = [this] {
        Expect("(");
        const TOperand value = Value(Expression());
        Expect(")");
        return value;
    };
    auto loopBody = [this](TStatement *loop) {
        ++m_Context.loops;
        loop->body = {Statement()};
        --m_Context.loops;
        return loop;
    };
    if (At("if")) {
        TStatement *statement = NewStatement(TStatement::If);
        ++m_At;
        statement->value = condition();
        m_Context.isBranch = true;
        statement->body = {Statement()};
        m_Context.isBranch = false;
        if (Take("else")) statement->body.push_back(Statement());
        return statement;
    }
    if (At("while")) {
        TStatement *loop = NewStatement(TStatement::Loop);
        ++m_At;
        loop->value = condition();
        return loopBody(loop);
    }
    if (At("do")) {
        TStatement *loop = NewStatement(TStatement::Loop);
        ++m_At;
        loop->testsLast = true;
        loopBody(loop);
        Expect("while");
        loop->value = condition();
        Expect(";");
        return loop;
    }
    if (At("switch")) {
        TStatement *statement = NewStatement(TStatement::Switch);
        ++m_At;
        statement->value = condition();
        ++m_Context.switches;
        statement->body = {Block(true)};
        --m_Context.switches;
        CheckCases(*statement);
        return statement;
    }
    return Simple();
}

// Reports values that occur in more than one case. A "switch" value of one byte is compared as a byte if all
// cases fit into a byte, else as int.
void TParser::CheckCases(TStatement &statement) {
    std::vector<const TStatement *> cases;
    for (const TStatement *entry : statement.body[0]->body)
        if (entry->kind == TStatement::Case) cases.push_back(entry);
    const TType *type = statement.value->type;
    const bool fit = std::all_of(cases.begin(), cases.end(), [&](const TStatement *entry) {
        return entry->isDefault || Convert(entry->value, type)->number == entry->value->number;
    });
    if (type->bytes == 1 && !fit) statement.value = Convert(statement.value, type = Int());

    std::map<std::optional<std::int64_t>, int> lines; // line of each case by value; "default" has no value
    for (const TStatement *entry : cases) {
        std::optional<std::int64_t> value;
        if (!entry->isDefault) value = Convert(entry->value, type)->number;
        const auto [first, isNew] = lines.try_emplace(value, entry->position.line);
        if (isNew) continue;
        const std::string name = value ? Format("case %lld", static_cast<long long>(*value)) : "default";
        m_Messages.Error(
            {entry->position, "\"" + name + Format("\" is already used in line %d", first->second)});
    }
}

TStatement *TParser::ForLoop() {
    TStatement *whole = NewStatement(TStatement::Block), *loop = NewStatement(TStatement::Loop);
    ++m_At;
    Expect("(");
    m_Scopes.emplace_back();
    if (IsType(Here())) {
        LocalDeclaration(whole);
    } else {
        if (!At(";")) {
            whole->body.push_back(NewStatement(TStatement::Expression));
            whole->body.back()->value = Expression();
        }
        Expect(";");
    }
    if (!At(";")) loop->value = Value(Expression());
    Expect(";");
    if (!At(")")) loop->step = Expression();
    Expect(")");
    whole->body.push_back(loop);
    ++m_Context.loops;
    loop->body = {Statement()};
    --m_Context.loops;
    m_Scopes.pop_back();
    return whole;
}

TStatement *TParser::Simple() {
    TStatement *statement = NewStatement(TStatement::Expression);
    if (Take(";")) {
        statement->kind = TStatement::Block; // an empty statement
        return statement;
    }
    if (Take("break")) {
        if (m_Context.loops + m_Context.switches == 0) Fail("\"break\" outside of a loop or \"switch\"");
        statement->kind = TStatement::Break;
    } else if (Take("continue")) {
        if (m_Context.loops == 0) Fail("\"continue\" outside of a loop");
        statement->kind = TStatement::Continue;
    } else if (Take("return")) {
        statement->kind = TStatement::Return;
        const bool isVoid = m_Context.function->result->kind == TType::Void;
        if (isVoid != (At(";") || At("}"))) // before "}", the semicolon is missing
            Fail(isVoid ? "\"return\" with a value in a void function" : "\"return\" without a value");
        if (!isVoid) statement->value = ConvertForAssignment(Value(Expression()), m_Context.function->result);
    } else {
        statement->value = Expression();
    }
    Expect(";");
    return statement;
}

} // namespace fenncc
