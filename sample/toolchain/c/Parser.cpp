#include "sample/toolchain/c/Parser.h"

#include <algorithm>
#include <cctype>

#include "tools/common/Text.h"

std::string LabelOf(const std::string &name) {
    std::uint64_t capitals = 0;
    for (std::size_t i = 0; i < name.size(); ++i)
        if (std::isupper(static_cast<unsigned char>(name[i]))) capitals ^= std::uint64_t(1) << i % 64;
    return "_" + name + (capitals ? Format("?%llX", static_cast<unsigned long long>(capitals)) : "");
}

namespace {

using TKind = TExpression::TKind;
using TOperand = const TExpression *;

constexpr int LargestObject = 0x1000, DeepestNesting = 200;

struct TSymbol {
    TVariable *variable = nullptr;
    TFunction *function = nullptr;
    const TType *type = nullptr; // that a typedef names
    TStructure *structure = nullptr;
    std::optional<std::int64_t> constant = {}; // of an enum
};

struct TSpecifiers {
    const TType *type = nullptr;
    bool isTypedef = false, isStatic = false, isExtern = false, isInterrupt = false;
    TVariable::TPlace place = TVariable::Ram;
    int bank = 0;
};

struct TDeclarator {
    std::string name;
    TPosition position;
    const TType *type = nullptr;
    bool isFunction = false;
    std::vector<TVariable *> parameters;
    std::optional<int> address;
    int bit = 0;
};

// A declaration's type, as far as its words tell.
struct TTypeWords {
    int chars = 0, shorts = 0, longs = 0, ints = 0, unsigneds = 0, signeds = 0;
    bool Any() const { return chars + shorts + longs + ints + unsigneds + signeds > 0; }
    int *Of(const std::string &word) {
        return word == "char"       ? &chars
               : word == "short"    ? &shorts
               : word == "long"     ? &longs
               : word == "int"      ? &ints
               : word == "unsigned" ? &unsigneds
               : word == "signed"   ? &signeds
                                    : nullptr;
    }
};

class TParser {
public:
    TParser(std::vector<TToken> tokens, TMessages &messages, TProgram &program)
        : m_Tokens(std::move(tokens)), m_Messages(messages), m_Program(program) {}

    void Run() {
        while (!AtEnd())
            Guarded([this] { Declaration(); });
        CheckCalls();
    }

private:
    // ---- Tokens
    const TToken &Here() const { return m_Tokens[m_At]; }
    bool AtEnd() const { return Here().kind == TToken::End; }
    bool At(std::string_view mark) const { return Here().Is(mark); }
    bool Take(std::string_view mark) {
        if (!At(mark)) return false;
        ++m_At;
        return true;
    }
    // What is missing belongs behind the last token, which may stand on an earlier line.
    void Expect(std::string_view mark) {
        if (Take(mark)) return;
        throw TCompileError(m_Tokens[m_At - (m_At > 0)].position,
                            "\"" + std::string(mark) + "\" is missing before \"" + Here().text + "\"");
    }
    std::string Name() {
        if (Here().kind != TToken::Name) Fail("a name is missing before \"" + Here().text + "\"");
        return m_Tokens[m_At++].text;
    }
    [[noreturn]] void Fail(const std::string &text) const { throw TCompileError(Here().position, text); }
    [[noreturn]] static void Fail(TOperand at, const std::string &text) {
        throw TCompileError(at->position, text);
    }

    // Notes an error and goes on behind the statement or declaration in which it stands.
    template <class TWork> void Guarded(TWork work) {
        const TContext context = m_Context;
        const std::size_t scopes = m_Scopes.size();
        try {
            work();
        } catch (const TCompileError &error) {
            m_Messages.Error(error);
            m_Context = context;
            m_Scopes.resize(scopes);
            SkipStatement();
        }
    }
    void SkipStatement() {
        const bool isInBlock = m_Scopes.size() > 1;
        for (int depth = 0; !AtEnd(); ++m_At) {
            if (isInBlock && depth == 0 && At("}")) return; // the end of that block
            depth += At("{") ? 1 : At("}") ? -1 : 0;
            if (depth <= 0 && (At(";") || At("}"))) return ++m_At, void();
        }
    }

    // ---- Types
    const TType *Make(const TType &type) {
        for (const TType &known : m_Program.types)
            if (known == type) return &known;
        return &m_Program.types.emplace_back(type);
    }
    const TType *Integer(int bytes, bool isSigned) { return Make({TType::Integer, bytes, isSigned}); }
    const TType *Int() { return Integer(2, true); }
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
        TType result = *type;
        result.isConst = false;
        return Make(result);
    }

    // ---- Symbols
    TSymbol *Find(const std::string &name) {
        for (auto scope = m_Scopes.rbegin(); scope != m_Scopes.rend(); ++scope)
            if (const auto found = scope->find(name); found != scope->end()) return &found->second;
        return nullptr;
    }
    bool IsType(const TToken &token) {
        static const std::string_view words[] = {
            "const", "volatile", "static", "extern", "typedef", "register", "auto", "FPLANE", "RPLANE",
            "bank1", "bank2",    "bank3",  "struct", "union",   "enum",     "void", "bit",    "interrupt"};
        if (token.kind != TToken::Name) return false;
        if (std::count(std::begin(words), std::end(words), token.text) || TTypeWords().Of(token.text))
            return true;
        const TSymbol *symbol = Find(token.text);
        return symbol && symbol->type;
    }

    TSpecifiers Specifiers();
    const TType *StructureType(bool isUnion);
    void Members(TStructure &structure);
    const TType *EnumType();
    TDeclarator Declarator(const TType *type);
    void Parameters(TDeclarator &declarator);
    const TType *TypeName() { return Declarator(Specifiers().type).type; }
    int ConstantNumber();

    void Declaration();
    void Declare(const TSpecifiers &specifiers, TDeclarator &declarator, TStatement *block);
    void DeclareFunction(const TSpecifiers &specifiers, TDeclarator &declarator);
    void FunctionBody(TFunction &function);
    std::string LocalLabel(const std::string &name);
    TVariable &NewLocal(const std::string &name, const TType *type, TPosition position);
    void InitialValue(TVariable &variable, const TType *type, int offset, int bit, int width,
                      bool isOutermost);
    void CheckCalls();

    TStatement *NewStatement(TStatement::TKind kind) {
        TStatement &statement = m_Program.statements.emplace_back();
        statement.kind = kind;
        statement.position = Here().position;
        return &statement;
    }
    TStatement *Statement();
    TStatement *Block(bool isSwitch);
    TStatement *ForLoop();
    TStatement *Control(); // the other statements with a condition
    void LocalDeclaration(TStatement *block);
    TStatement *Simple(); // "break;" and the like, and expressions

    // ---- Expressions
    TExpression *New(TKind kind, const TType *type, TPosition position) {
        TExpression &expression = m_Program.expressions.emplace_back();
        expression.kind = kind;
        expression.type = type;
        expression.position = position;
        return &expression;
    }
    TOperand NumberOf(std::int64_t number, const TType *type, TPosition position) {
        TExpression *result = New(TKind::Number, type, position);
        const int bits = type->Size() * 8;
        const auto wrapped = static_cast<std::uint64_t>(number) & ((std::uint64_t(1) << bits) - 1);
        const bool isNegative = type->isSigned && wrapped >> (bits - 1);
        result->number = static_cast<std::int64_t>(wrapped) - (isNegative ? std::int64_t(1) << bits : 0);
        return result;
    }
    TOperand Both(TKind kind, const TType *type, TOperand left, TOperand right, const std::string &op = "") {
        TExpression *result = New(kind, type, left->position);
        result->op = op;
        result->left = left;
        result->right = right;
        return result;
    }

    TOperand Expression();
    TOperand Assignment();
    TOperand Conditional();
    TOperand Operation(int level);
    TOperand Unary();
    TOperand Postfix();
    TOperand Primary();
    TOperand Call(TFunction &function, TPosition position);
    TOperand TextConstant(const std::string &text, TPosition position);

    TOperand Value(TOperand expression); // an array becomes a pointer to its start
    TOperand Convert(TOperand value, const TType *type);
    TOperand ForAssignment(TOperand value, const TType *type);
    TOperand Calculation(const std::string &op, TOperand left, TOperand right);
    TOperand PointerCalculation(const std::string &op, TOperand left, TOperand right);
    TOperand AddressOf(TOperand expression);
    TOperand Dereference(TOperand pointer);
    TOperand MemberOf(TOperand structure, const std::string &name);
    TOperand Assign(TOperand target, TOperand value);
    TOperand Change(TOperand target, const std::string &op, TOperand value, bool givesOldValue);

    std::vector<TToken> m_Tokens;
    std::size_t m_At = 0;
    TMessages &m_Messages;
    TProgram &m_Program;
    std::vector<std::map<std::string, TSymbol>> m_Scopes = {{}};
    struct TContext {
        TFunction *function = nullptr;
        int loops = 0, switches = 0, nesting = 0;
    } m_Context;
    std::map<std::string, int> m_Labels; // of locals, and how often
    int m_Texts = 0;
};

// ---- Declarations

int TParser::ConstantNumber() {
    const TOperand value = Conditional();
    if (!value->IsNumber()) Fail(value, "a constant number belongs here");
    return static_cast<int>(value->number);
}

TSpecifiers TParser::Specifiers() {
    TSpecifiers result;
    TTypeWords words;
    bool isConst = false;
    for (; IsType(Here()); ++m_At) {
        const std::string &word = Here().text;
        if (int *count = words.Of(word)) {
            ++*count;
        } else if (word == "struct" || word == "union") {
            result.type = StructureType(word == "union");
        } else if (word == "enum") {
            result.type = EnumType();
        } else if (word == "void") {
            result.type = Make({});
        } else if (word == "bit") {
            result.type = Make({TType::Bit, 1});
        } else if (const TSymbol *symbol = Find(word); symbol && symbol->type) {
            if (result.type || words.Any()) break; // a variable of the same name
            result.type = symbol->type;
        } else {
            isConst |= word == "const";
            result.isTypedef |= word == "typedef";
            result.isStatic |= word == "static";
            result.isExtern |= word == "extern";
            result.isInterrupt |= word == "interrupt";
            if (word == "RPLANE") result.place = TVariable::RPlane;
            if (word.starts_with("bank")) result.bank = word[4] - '0';
        }
    }
    if (!result.type && !words.Any()) Fail("a type is missing before \"" + Here().text + "\"");
    if (!result.type) result.type = Integer(words.chars ? 1 : words.longs ? 4 : 2, words.unsigneds == 0);
    result.type = WithConst(result.type, isConst);
    return result;
}

// Stops at the last token of the type, as Specifiers() wants it.
const TType *TParser::StructureType(bool isUnion) {
    ++m_At;
    const std::string name = Here().kind == TToken::Name ? Name() : "";
    const std::string key = "struct " + name;
    TSymbol *symbol = name.empty() ? nullptr : Find(key);
    const bool isNew = !symbol || (At("{") && !m_Scopes.back().contains(key));
    TStructure *structure = isNew ? &m_Program.structures.emplace_back() : symbol->structure;
    if (isNew) {
        structure->name = name;
        structure->isUnion = isUnion;
        if (!name.empty()) m_Scopes.back()[key].structure = structure;
    }
    if (At("{")) {
        if (structure->isComplete) Fail("\"" + name + "\" is defined twice");
        Members(*structure);
    } else {
        --m_At;
    }
    TType type{TType::Structure};
    type.structure = structure;
    return Make(type);
}

// Bit fields fill a byte from its lowest bit on; one that does not fit into the rest begins the next byte.
void TParser::Members(TStructure &structure) {
    int offset = 0, bit = 0; // behind the last member
    Expect("{");
    while (!At("}")) {
        const TSpecifiers specifiers = Specifiers();
        do {
            TMember member;
            if (!At(":")) {
                const TDeclarator declarator = Declarator(specifiers.type);
                member.name = declarator.name;
                member.type = declarator.type;
                if (declarator.isFunction || member.type->Size() == 0)
                    Fail("\"" + member.name + "\" cannot be a member");
            }
            if (Take(":")) {
                member.type = specifiers.type;
                member.width = ConstantNumber();
                if (member.width < 0 || member.width > 8 * member.type->Size() || member.width > 16)
                    Fail("a field has 1 to 16 bits");
                if (bit > 0 && (member.width == 0 || bit + member.width > 8)) ++offset, bit = 0;
                member.offset = structure.isUnion ? 0 : offset;
                member.bit = structure.isUnion ? 0 : bit;
                bit += member.width;
                offset += bit / 8;
                bit %= 8;
            } else {
                offset += bit > 0;
                bit = 0;
                member.offset = structure.isUnion ? 0 : offset;
                offset += member.type->Size();
            }
            if (structure.isUnion) {
                structure.size = std::max(structure.size, offset + (bit > 0));
                offset = bit = 0;
            }
            if (!member.name.empty()) structure.members.push_back(member);
        } while (Take(","));
        Expect(";");
    }
    if (!structure.isUnion) structure.size = offset + (bit > 0);
    if (structure.size > LargestObject) Fail("the structure is too large");
    structure.isComplete = true;
}

const TType *TParser::EnumType() {
    ++m_At;
    if (Here().kind == TToken::Name) ++m_At;
    if (!At("{")) return --m_At, Int();
    for (std::int64_t next = 0; ++m_At, !At("}"); ++next) {
        const std::string name = Name();
        if (Take("=")) next = ConstantNumber();
        m_Scopes.back()[name] = {.constant = next};
        if (At("}")) break;
        if (!At(",")) Expect(",");
    }
    return Int();
}

TDeclarator TParser::Declarator(const TType *type) {
    while (Take("*")) {
        type = PointerTo(type);
        for (; At("const") || At("volatile"); ++m_At)
            type = WithConst(type, At("const"));
    }
    TDeclarator result;
    result.position = Here().position;
    if (At("(")) Fail("this form of declaration is not known here");
    if (Here().kind == TToken::Name) result.name = Name();
    if (At("(")) {
        result.isFunction = true;
        Parameters(result);
    }
    std::vector<int> counts;
    while (Take("[")) {
        counts.push_back(At("]") && counts.empty() ? 0 : ConstantNumber());
        if (counts.back() < (counts.size() == 1 ? 0 : 1) || counts.back() > LargestObject)
            Fail("no array has so many elements");
        Expect("]");
    }
    for (; !counts.empty(); counts.pop_back()) {
        type = ArrayOf(type, counts.back());
        if (type->Size() > LargestObject) Fail("the array is too large");
    }
    if (Take("@")) { // "0x06.3": a byte and its bit
        result.address = static_cast<int>(Here().number);
        if (Here().kind != TToken::Number) Fail("an address is missing");
        ++m_At;
        if (Take(".")) result.bit = static_cast<int>(m_Tokens[m_At++].number) & 7;
    }
    result.type = type;
    return result;
}

void TParser::Parameters(TDeclarator &declarator) {
    Expect("(");
    if (At("void") && m_Tokens[m_At + 1].Is(")")) ++m_At;
    while (!At(")")) {
        TDeclarator parameter = Declarator(Specifiers().type);
        if (parameter.type->kind == TType::Array) parameter.type = PointerTo(parameter.type->of);
        if (parameter.type->kind == TType::Structure || parameter.type->Size() == 0)
            Fail("a parameter is a number or a pointer");
        TVariable &variable = m_Program.locals.emplace_back();
        variable.name = parameter.name;
        variable.isReadOnly = parameter.type->isConst;
        variable.type = WithoutConst(parameter.type);
        variable.position = parameter.position;
        declarator.parameters.push_back(&variable);
        if (!At(")")) Expect(",");
    }
    Expect(")");
}

void TParser::Declaration() {
    if (Take(";")) return;
    const TSpecifiers specifiers = Specifiers();
    if (Take(";")) return;
    do {
        TDeclarator declarator = Declarator(specifiers.type);
        if (declarator.isFunction && !specifiers.isTypedef) {
            DeclareFunction(specifiers, declarator);
            if (At("{")) return FunctionBody(*Find(declarator.name)->function);
        } else {
            Declare(specifiers, declarator, nullptr);
        }
    } while (Take(","));
    Expect(";");
}

// A variable or a name for a type. In a function, the block gets the statement that sets the initial value.
void TParser::Declare(const TSpecifiers &specifiers, TDeclarator &declarator, TStatement *block) {
    const std::string &name = declarator.name;
    if (name.empty()) Fail("a name is missing before \"" + Here().text + "\"");
    auto &scope = m_Scopes.back();
    if (specifiers.isTypedef) {
        scope[name] = {.type = declarator.type};
        return;
    }
    if (declarator.type->kind == TType::Void)
        throw TCompileError(declarator.position, "\"" + name + "\" cannot be void");
    if (declarator.type->kind == TType::Structure && !declarator.type->structure->isComplete)
        throw TCompileError(declarator.position, "the members of \"" + name + "\" are not known");

    // Constant arrays and structures of a function lie in the ROM, too; its other constants are plain
    // variables.
    const bool isPlain = declarator.type->kind != TType::Array && declarator.type->kind != TType::Structure;
    const bool isLocal =
        block && !specifiers.isStatic && !specifiers.isExtern && (isPlain || !declarator.type->IsInRom());
    TVariable *variable = nullptr;
    if (const auto known = scope.find(name); known != scope.end()) {
        variable = known->second.variable;
        const bool mayRepeat =
            variable && !block && !(variable->isDefined && !specifiers.isExtern && At("="));
        if (!mayRepeat || (variable->type != declarator.type && variable->type->count > 0))
            throw TCompileError(declarator.position, "\"" + name + "\" is defined twice");
    } else if (isLocal) {
        variable = &NewLocal(name, WithoutConst(declarator.type), declarator.position);
        variable->isReadOnly = declarator.type->isConst;
    } else {
        variable = &m_Program.variables.emplace_back();
        variable->name = name;
        variable->label = LabelOf(name);
        if (block && !specifiers.isExtern) {
            variable->label = LocalLabel(name);
            variable->owner = m_Context.function;
        }
        if (specifiers.isStatic && !block) variable->label += "?s"; // another source may have the same name
        variable->type = declarator.type;
        variable->position = declarator.position;
    }
    if (declarator.address) {
        variable->address = *declarator.address + specifiers.bank * 0x80;
        variable->bit = declarator.bit;
        variable->place = specifiers.place;
    } else if (variable->type->IsInRom()) {
        variable->place = TVariable::Rom;
    }
    variable->isDefined |= !specifiers.isExtern && !variable->address;
    scope[name] = {.variable = variable};

    if (Take("=")) {
        if (!variable->isDefined) Fail("\"" + name + "\" is not defined here and cannot have a value");
        variable->values.clear();
        InitialValue(*variable, variable->type, 0, 0, 0, true);
        if (isLocal) {
            block->body.push_back(NewStatement(TStatement::Initialize));
            block->body.back()->position = declarator.position;
            block->body.back()->variable = variable;
        } else {
            for (const TInitialValue &part : variable->values)
                if (part.value->kind != TKind::Number)
                    Fail(part.value, "this value is not known before the program runs");
        }
    } else if (variable->isDefined && variable->type->Size() == 0) {
        throw TCompileError(declarator.position, "the size of \"" + name + "\" is not known");
    }
}

TVariable &TParser::NewLocal(const std::string &name, const TType *type, TPosition position) {
    TVariable &variable = m_Program.locals.emplace_back();
    variable.name = name;
    variable.label = LocalLabel(name);
    variable.type = type;
    variable.position = position;
    variable.isDefined = true;
    m_Context.function->locals.push_back(&variable);
    return variable;
}

// Blocks of one function may use a name again.
std::string TParser::LocalLabel(const std::string &name) {
    const std::string label = m_Context.function->label + "?" + LabelOf(name);
    const int number = ++m_Labels[label];
    return number == 1 ? label : label + Format("@%d", number);
}

void TParser::InitialValue(TVariable &variable, const TType *type, int offset, int bit, int width,
                           bool isOutermost) {
    const bool isText =
        type->kind == TType::Array && type->of->kind == TType::Integer && Here().kind == TToken::Text;
    const bool isWhole = type->kind == TType::Structure && isOutermost && !At("{");
    if ((type->kind != TType::Array && type->kind != TType::Structure) || isWhole) {
        const bool isEnclosed = Take("{");
        variable.values.push_back({offset, type, bit, width, ForAssignment(Value(Assignment()), type)});
        if (isEnclosed) Expect("}");
        return;
    }
    int count = 0; // of elements that have a value
    if (isText) {
        const TPosition position = Here().position;
        std::string text;
        for (; Here().kind == TToken::Text; ++m_At)
            text += Here().text;
        for (char c : text + '\0')
            if (type->count == 0 || count < type->count)
                variable.values.push_back(
                    {offset + count++, type->of, 0, 0, NumberOf(c, Integer(1, true), position)});
    } else {
        // Inner braces may be left out: then an inner array takes as many values as it needs.
        const bool isEnclosed = Take("{");
        if (!isEnclosed && isOutermost) Fail("\"{\" is missing before \"" + Here().text + "\"");
        const auto *structure = type->structure;
        const int limit = type->kind == TType::Array ? type->count > 0 ? type->count : LargestObject
                          : structure->isUnion       ? 1
                                                     : static_cast<int>(structure->members.size());
        while (!At("}") && count < limit) {
            if (structure) {
                const TMember &member = structure->members[count];
                InitialValue(variable, member.type, offset + member.offset, member.bit, member.width, false);
            } else {
                InitialValue(variable, type->of, offset + count * type->of->Size(), 0, 0, false);
            }
            ++count;
            const bool isLast = count == limit && !isEnclosed; // the comma belongs to the outer braces
            if (isLast || !Take(",")) break;
        }
        if (isEnclosed && !At("}")) Fail("there are more values than \"" + variable.name + "\" can take");
        if (isEnclosed) Expect("}");
    }
    if (type->kind == TType::Array && type->count == 0 && isOutermost)
        variable.type = ArrayOf(type->of, count);
}

void TParser::DeclareFunction(const TSpecifiers &specifiers, TDeclarator &declarator) {
    TSymbol &symbol = m_Scopes.front()[declarator.name];
    const TType *result = WithoutConst(declarator.type);
    if (result->kind == TType::Structure) Fail("a function gives a number or a pointer");
    if (symbol.function) {
        const auto &before = symbol.function->parameters;
        const bool same =
            symbol.function->result == result &&
            std::equal(before.begin(), before.end(), declarator.parameters.begin(),
                       declarator.parameters.end(), [](auto *a, auto *b) { return a->type == b->type; });
        if (!same)
            throw TCompileError(declarator.position,
                                "\"" + declarator.name + "\" was declared otherwise before");
    } else if (symbol.variable || symbol.type || symbol.constant) {
        throw TCompileError(declarator.position, "\"" + declarator.name + "\" is defined twice");
    } else {
        symbol.function = &m_Program.functions.emplace_back();
        symbol.function->name = declarator.name;
        symbol.function->label = LabelOf(declarator.name) + (specifiers.isStatic ? "?s" : "");
        symbol.function->result = result;
    }
    TFunction &function = *symbol.function;
    function.isInterrupt |= specifiers.isInterrupt;
    if (declarator.address) function.vector = declarator.address;
    if (function.isInterrupt && (result->kind != TType::Void || !declarator.parameters.empty()))
        throw TCompileError(declarator.position, "an interrupt function has neither parameters nor a result");
    if (function.body) return;
    function.position = declarator.position;
    function.parameters = declarator.parameters;
    for (std::size_t i = 0; i < function.parameters.size(); ++i)
        function.parameters[i]->label = function.label + Format("@%zu", i + 1);
}

void TParser::FunctionBody(TFunction &function) {
    if (function.body) Fail("\"" + function.name + "\" is defined twice");
    m_Context.function = &function;
    m_Scopes.emplace_back();
    for (TVariable *parameter : function.parameters) {
        if (parameter->name.empty()) throw TCompileError(parameter->position, "a parameter has no name");
        m_Scopes.back()[parameter->name] = {.variable = parameter};
    }
    function.body = Block(false);
    function.end = m_Tokens[m_At - 1].position;
    m_Scopes.pop_back();
    m_Context.function = nullptr;
}

// Variables have fixed places, so no function may be entered again before it has returned.
void TParser::CheckCalls() {
    std::map<const TFunction *, int> states; // 1 entered, 2 done
    auto visit = [&](auto &self, const TFunction &function) -> void {
        states[&function] = 1;
        for (const TFunction *called : function.calls) {
            if (states[called] == 1)
                m_Messages.Error({function.position, "\"" + called->name +
                                                         "\" calls itself, directly or through others; "
                                                         "its variables have fixed places"});
            if (states[called] == 0) self(self, *called);
        }
        states[&function] = 2;
    };
    for (const TFunction &function : m_Program.functions)
        if (states[&function] == 0) visit(visit, function);
}

// ---- Statements

TStatement *TParser::Block(bool isSwitch) {
    TStatement *block = NewStatement(TStatement::Block);
    Expect("{");
    m_Scopes.emplace_back();
    const std::size_t depth = m_Scopes.size();
    while (!At("}") && !AtEnd())
        Guarded([&] {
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
    Expect("}");
    return block;
}

void TParser::LocalDeclaration(TStatement *block) {
    const TSpecifiers specifiers = Specifiers();
    if (!At(";")) do {
            TDeclarator declarator = Declarator(specifiers.type);
            if (declarator.isFunction)
                DeclareFunction(specifiers, declarator);
            else
                Declare(specifiers, declarator, block);
        } while (Take(","));
    Expect(";");
}

TStatement *TParser::Statement() {
    if (++m_Context.nesting > DeepestNesting) Fail("too deeply nested");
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
        statement->body = {Statement()};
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
        return statement;
    }
    return Simple();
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
    if (Take(";")) return statement->kind = TStatement::Block, statement;
    if (Take("break")) {
        if (m_Context.loops + m_Context.switches == 0) Fail("\"break\" stands outside of loops and switches");
        statement->kind = TStatement::Break;
    } else if (Take("continue")) {
        if (m_Context.loops == 0) Fail("\"continue\" stands outside of loops");
        statement->kind = TStatement::Continue;
    } else if (Take("return")) {
        statement->kind = TStatement::Return;
        const bool isVoid = m_Context.function->result->kind == TType::Void;
        if (isVoid != At(";")) Fail(isVoid ? "this function has no result" : "the result is missing");
        if (!isVoid) statement->value = ForAssignment(Value(Expression()), m_Context.function->result);
    } else {
        statement->value = Expression();
    }
    Expect(";");
    return statement;
}

// ---- Expressions

TOperand TParser::Expression() {
    TOperand result = Assignment();
    while (Take(",")) {
        const TOperand right = Assignment();
        result = Both(TKind::Comma, right->type, result, right);
    }
    return result;
}

TOperand TParser::Assignment() {
    const TOperand target = Conditional();
    const TToken mark = Here();
    if (mark.kind != TToken::Mark || mark.text.back() != '=' || Precedence(mark) > 0) return target;
    ++m_At;
    const TOperand value = Value(Assignment());
    if (mark.text == "=") return Assign(target, value);
    return Change(target, mark.text.substr(0, mark.text.size() - 1), value, false);
}

TOperand TParser::Conditional() {
    const TOperand condition = Operation(1);
    if (!Take("?")) return condition;
    TOperand yes = Value(Expression());
    Expect(":");
    TOperand no = Value(Conditional());
    if (yes->type->IsNumber() && no->type->IsNumber()) {
        const TOperand sum = Calculation("+", yes, no); // for the type that both have in common
        yes = Convert(yes, sum->type);
        no = Convert(no, sum->type);
    } else {
        no = ForAssignment(no, yes->type);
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
    for (int found; (found = Precedence(Here())) >= level;) {
        const std::string op = m_Tokens[m_At++].text;
        result = Calculation(op, result, Operation(found + 1));
    }
    return result;
}

TOperand TParser::Unary() {
    const TToken token = Here();
    if (++m_Context.nesting > DeepestNesting) Fail("too deeply nested");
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
            return Change(Unary(), token.text.substr(1), NumberOf(1, Int(), token.position), false);
        if (token.Is("&")) return AddressOf(Unary());
        if (token.Is("*")) return Dereference(Value(Unary()));
        if (token.Is("+")) return Value(Unary());
        const TOperand zero = NumberOf(0, Int(), token.position);
        if (token.Is("-")) return Calculation("-", zero, Unary());
        if (token.Is("!")) return Calculation("==", Unary(), zero);
        if (token.Is("~")) return Calculation("^", Unary(), NumberOf(-1, Int(), token.position));
        --m_At;
        Fail("unexpected \"" + token.text + "\"");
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
            result = Change(result, token.text.substr(1), NumberOf(1, Int(), token.position), true);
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
        const bool isHex = token.text.starts_with('0');
        const bool isLong = Contains(token.suffix, "l") || token.number > (isHex ? 0xFFFF : 0x7FFF);
        const bool isUnsigned = Contains(token.suffix, "u") || token.number > (isLong ? 0x7FFFFFFF : 0x7FFF);
        return NumberOf(token.number, Integer(isLong ? 4 : 2, !isUnsigned), token.position);
    }
    if (token.kind == TToken::Text) {
        std::string text;
        for (; Here().kind == TToken::Text; ++m_At)
            text += Here().text;
        return TextConstant(text, token.position);
    }
    if (token.kind != TToken::Name) Fail("a value is missing before \"" + token.text + "\"");
    ++m_At;
    const TSymbol *symbol = Find(token.text);
    if (symbol && symbol->function && At("(")) return Call(*symbol->function, token.position);
    if (symbol && symbol->constant) return NumberOf(*symbol->constant, Int(), token.position);
    if (!symbol || !symbol->variable)
        throw TCompileError(token.position, "\"" + token.text + "\" is not defined");
    TExpression *result = New(TKind::Variable, symbol->variable->type, token.position);
    result->variable = symbol->variable;
    result->variable->isUsed = true;
    return result;
}

TOperand TParser::TextConstant(const std::string &text, TPosition position) {
    TVariable &variable = m_Program.variables.emplace_back();
    variable.label = Format("text?%d", ++m_Texts);
    variable.type = ArrayOf(WithConst(Integer(1, true), true), static_cast<int>(text.size()) + 1);
    variable.place = TVariable::Rom;
    variable.isDefined = true;
    for (int i = 0; i <= static_cast<int>(text.size()); ++i)
        variable.values.push_back(
            {i, Integer(1, true), 0, 0, NumberOf(text.c_str()[i], Integer(1, true), position)});
    TExpression *result = New(TKind::Variable, variable.type, position);
    result->variable = &variable;
    return result;
}

TOperand TParser::Call(TFunction &function, TPosition position) {
    if (!m_Context.function) throw TCompileError(position, "functions are called in functions only");
    TExpression *call = New(TKind::Call, function.result, position);
    call->function = &function;
    Expect("(");
    while (!At(")")) {
        const std::size_t index = call->arguments.size();
        const TOperand argument = Value(Assignment());
        if (index < function.parameters.size())
            call->arguments.push_back(ForAssignment(argument, function.parameters[index]->type));
        else
            call->arguments.push_back(argument);
        if (!At(")")) Expect(",");
    }
    Expect(")");
    if (call->arguments.size() != function.parameters.size())
        throw TCompileError(position, Format("\"%s\" takes %zu argument(s)", function.name.c_str(),
                                             function.parameters.size()));
    m_Context.function->calls.push_back(&function);
    return call;
}

TOperand TParser::Value(TOperand expression) {
    if (expression->type->kind != TType::Array) return expression;
    TExpression pointer = *AddressOf(expression);
    pointer.type = PointerTo(expression->type->of);
    return &m_Program.expressions.emplace_back(pointer);
}

TOperand TParser::Convert(TOperand value, const TType *type) {
    if (value->type == type) return value;
    const bool isPossible = type->kind == TType::Void || (type->bytes > 0 && value->type->bytes > 0);
    if (!isPossible) Fail(value, "this cannot be converted");
    if (value->IsNumber() && type->kind != TType::Void) return NumberOf(value->number, type, value->position);
    if (value->kind != TKind::Number || value->type->bytes < type->bytes)
        return Both(TKind::Convert, type, value, nullptr);
    TExpression address = *value;
    address.type = type;
    return &m_Program.expressions.emplace_back(address);
}

// As for "target = value": pointers keep to the memory that they are made for.
TOperand TParser::ForAssignment(TOperand value, const TType *type) {
    const TType *from = value->type;
    if (type->kind == TType::Structure || from->kind == TType::Structure) {
        if (WithoutConst(type) != WithoutConst(from)) Fail(value, "this structure is of another type");
        return value;
    }
    if (from->kind == TType::Void || type->kind == TType::Void) Fail(value, "there is no value");
    const bool isNull = value->IsNumber() && value->number == 0;
    if ((type->kind == TType::Pointer) != (from->kind == TType::Pointer) && !isNull)
        Fail(value, "a number is no pointer; a cast such as \"(char *)\" makes it one");
    if (type->kind == TType::Pointer && !isNull && type->of->IsInRom() != from->of->IsInRom())
        Fail(value, from->of->IsInRom()
                        ? "this lies in the ROM; the pointer must be declared for \"const\""
                        : "this lies in the RAM; the pointer is declared for \"const\", which is the ROM");
    if (value->IsNumber() && type->kind == TType::Integer) {
        const std::int64_t limit = std::int64_t(1) << type->bytes * 8;
        if (value->number < -limit / 2 || value->number >= limit)
            m_Messages.Warn(value->position, Format("%lld does not fit into %d byte(s)",
                                                    static_cast<long long>(value->number), type->bytes));
    }
    return Convert(value, WithoutConst(type));
}

TOperand TParser::Calculation(const std::string &op, TOperand left, TOperand right) {
    left = Value(left);
    right = Value(right);
    const int level = Precedence({TToken::Mark, op, 0, {}, false, false, {}});
    if (left->type->kind == TType::Pointer || right->type->kind == TType::Pointer) {
        if (level > 2 && (left->type->kind != right->type->kind || op == "-"))
            return PointerCalculation(op, left, right);
        if (level > 2 && (level < 6 || level > 7)) Fail(left, "pointers cannot be used so");
    } else if (!left->type->IsNumber() || !right->type->IsNumber()) {
        Fail(left, "\"" + op + "\" wants numbers");
    }
    if (level <= 2) { // "&&" and "||"
        if (left->IsNumber() && right->IsNumber()) {
            std::int64_t result = 0;
            Calculate(op, left->number, right->number, result);
            return NumberOf(result, Int(), left->position);
        }
        return Both(TKind::Binary, Int(), left, right, op);
    }
    // Small numbers count as int; of two types the larger one holds, or the unsigned one.
    auto promoted = [this](const TType *type) {
        return type->bytes < 2 && type->kind != TType::Pointer ? Int() : type;
    };
    const TType *a = promoted(left->type), *b = promoted(right->type);
    const bool isShift = level == 8;
    const TType *common = isShift || a->bytes > b->bytes || (a->bytes == b->bytes && !a->isSigned) ? a : b;
    left = Convert(left, common);
    if (!isShift) right = Convert(right, common);
    const TType *type = level == 6 || level == 7 ? Int() : common;
    if (left->IsNumber() && right->IsNumber()) {
        std::int64_t result = 0;
        if (!Calculate(op, left->number, right->number, result)) Fail(right, "division by 0");
        return NumberOf(result, type, left->position);
    }
    return Both(TKind::Binary, type, left, right, op);
}

// Pointer and number, the distance of two pointers, or a pointer compared with 0.
TOperand TParser::PointerCalculation(const std::string &op, TOperand left, TOperand right) {
    if (right->type->kind == TType::Pointer && left->type->kind != TType::Pointer && op != "-")
        std::swap(left, right);
    const TType *pointer = left->type;
    if (pointer->kind != TType::Pointer) Fail(left, "pointers cannot be used so");
    if (op == "==" || op == "!=") return Both(TKind::Binary, Int(), left, ForAssignment(right, pointer), op);
    const int size = pointer->of->Size();
    if ((op != "+" && op != "-") || size == 0) Fail(left, "pointers cannot be used so");
    if (right->type->kind == TType::Pointer) {
        const TType *number = Integer(pointer->bytes, pointer->bytes > 1);
        const TOperand distance =
            Both(TKind::Binary, number, Convert(left, number), Convert(right, number), "-");
        return Calculation("/", distance, NumberOf(size, Int(), left->position));
    }
    const TOperand offset = Calculation("*", right, NumberOf(size, Int(), left->position));
    if (left->kind == TKind::Number && offset->IsNumber()) {
        TExpression sum = *left;
        sum.number += op == "+" ? offset->number : -offset->number;
        return &m_Program.expressions.emplace_back(sum);
    }
    return Both(TKind::Binary, pointer, left, offset, op);
}

TOperand TParser::AddressOf(TOperand expression) {
    if (expression->kind == TKind::Dereference) return expression->left;
    TExpression result;
    if (expression->kind == TKind::Variable) {
        const TVariable &variable = *expression->variable;
        if (variable.place == TVariable::RPlane || variable.type->kind == TType::Bit)
            Fail(expression, "\"" + variable.name + "\" has no address for a pointer");
        result.variable = expression->variable;
    } else if (expression->kind == TKind::Member && expression->member->width == 0) {
        const TOperand start = AddressOf(expression->left);
        const TOperand offset = NumberOf(expression->member->offset, Int(), expression->position);
        if (start->kind == TKind::Number) {
            result = *start;
            result.number += expression->member->offset;
        } else {
            result = *Both(TKind::Binary, start->type, start, offset, "+");
        }
    } else {
        Fail(expression, "this has no address");
    }
    result.type = PointerTo(expression->type);
    result.position = expression->position;
    return &m_Program.expressions.emplace_back(result);
}

TOperand TParser::Dereference(TOperand pointer) {
    if (pointer->type->kind != TType::Pointer) Fail(pointer, "this is no pointer");
    if (pointer->type->of->kind == TType::Void)
        Fail(pointer, "a pointer to void points to nothing that is known");
    TExpression *result = New(TKind::Dereference, pointer->type->of, pointer->position);
    result->left = pointer;
    return result;
}

TOperand TParser::MemberOf(TOperand structure, const std::string &name) {
    if (structure->type->kind != TType::Structure) Fail(structure, "this is no structure");
    for (const TMember &member : structure->type->structure->members) {
        if (member.name != name) continue;
        TExpression *result =
            New(TKind::Member, WithConst(member.type, structure->type->isConst), structure->position);
        result->left = structure;
        result->member = &member;
        return result;
    }
    Fail(structure, "the structure has no member \"" + name + "\"");
}

TOperand TParser::Assign(TOperand target, TOperand value) {
    const bool isPlace = target->kind == TKind::Variable || target->kind == TKind::Member ||
                         target->kind == TKind::Dereference;
    if (!isPlace || target->type->kind == TType::Array) Fail(target, "nothing can be assigned to this");
    if (target->type->isConst || (target->kind == TKind::Variable && target->variable->isReadOnly))
        Fail(target, "this is constant");
    return Both(TKind::Assign, target->type, target, ForAssignment(value, target->type));
}

static bool HasEffects(TOperand e) {
    return e && (e->kind == TKind::Assign || e->kind == TKind::Post || e->kind == TKind::Call ||
                 HasEffects(e->left) || HasEffects(e->right) || HasEffects(e->third));
}

// "target op= value", "++target" and "target++". A place whose address takes effects to find is found once.
TOperand TParser::Change(TOperand target, const std::string &op, TOperand value, bool givesOldValue) {
    TOperand findPlace = nullptr;
    if (HasEffects(target)) {
        const TOperand address = AddressOf(target);
        TExpression *pointer = New(TKind::Variable, address->type, target->position);
        pointer->variable = &NewLocal("", address->type, target->position);
        findPlace = Assign(pointer, address);
        target = Dereference(pointer);
    }
    TOperand result = Assign(target, Convert(Calculation(op, target, value), WithoutConst(target->type)));
    if (givesOldValue) result = Both(TKind::Post, target->type, target, result);
    return findPlace ? Both(TKind::Comma, target->type, findPlace, result) : result;
}

} // namespace

void Parse(std::vector<TToken> tokens, TMessages &messages, TProgram &program) {
    TParser(std::move(tokens), messages, program).Run();
}
